/*
 * Draws the small marks for the status and the priority of a task as ready elements, made once
 * when the module loads. The class given to the svg sets the text colour, which the shapes take up
 * as currentColor.
 */
import type { ReactNode } from 'react';

/**
 * Round caps pass on to every stroke inside. The dashed ring needs butt caps: round ones would add
 * 1.5 to each dash and close its gaps of 1.4.
 */
const glyph = (color: string, drawing: ReactNode) => (
  <svg
    className={`size-3.5 shrink-0 ${color}`}
    viewBox="0 0 14 14"
    fill="none"
    strokeLinecap="round"
    strokeLinejoin="round"
    aria-hidden
  >
    {drawing}
  </svg>
);
const disc = (mark: string) => (
  <>
    <circle cx="7" cy="7" r="6.5" fill="currentColor" />
    <path d={mark} stroke="#fff" strokeWidth="1.5" />
  </>
);
/**
 * One string may hold several lines, each begun by a further M.
 */
const arrows = (d: string) => <path d={d} stroke="currentColor" strokeWidth="1.8" />;

/** Samples of what the task screens put into these controls. */
export const STATUS = {
  'To do': glyph(
    'text-status-todo',
    <circle
      cx="7"
      cy="7"
      r="5.75"
      stroke="currentColor"
      strokeWidth="1.5"
      strokeDasharray="2.2 1.4"
      strokeLinecap="butt"
    />,
  ),
  'In progress': glyph(
    'text-status-progress',
    <>
      <circle cx="7" cy="7" r="5.75" stroke="currentColor" strokeWidth="1.5" />
      <path d="M7 3a4 4 0 0 1 0 8z" fill="currentColor" />
    </>,
  ),
  Done: glyph('text-status-done', disc('m4.4 7.2 1.9 1.9 3.5-4')),
  Canceled: glyph('text-status-todo', disc('m5 5 4 4m0-4-4 4')),
};

export const PRIORITY = {
  high: glyph('text-priority-high', arrows('m3 7 4-4 4 4M3 11.5l4-4 4 4')),
  medium: glyph('text-priority-medium', arrows('m3 9 4-4 4 4')),
  low: glyph('text-priority-low', arrows('m3 5 4 4 4-4')),
  none: glyph('text-mute', arrows('M1.8 7h1.9M6 7h2M10.3 7h1.9')),
};
