/*
 * Draws the small SVG glyphs for a task's status and priority. A status glyph also works out which
 * status was drawn before it, and hands the old colour and filling to the stylesheet as CSS
 * variables so that the change can be animated. That earlier status comes from the component's own
 * state, or, when the glyph is mounted anew under the same `animKey`, from a map shared by all
 * status glyphs. Priority glyphs keep no state.
 */
import { type CSSProperties, type ReactNode, useEffect, useState } from 'react';
import { cn } from '../core/controls';
import type { TaskUiStatus } from './data/status';
import './glyphs.css';

const line = { strokeWidth: 1.5, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;
/**
 * The width has to follow the spread, so that 1.8 replaces the 1.5 of `line`.
 */
const arrow = (d: string) => <path {...line} strokeWidth="1.8" stroke="currentColor" d={d} />;

interface StatusLook {
  colour: string;
  /** How much of the ring is filled. */
  filled: number;
  /**
   * Dash and gap of the ring in units of the 14 by 14 view box; without it the ring is unbroken.
   */
  dashes?: string;
  /** On the disc of a closed task. */
  sign?: string;
}

const STATUSES: Record<TaskUiStatus, StatusLook> = {
  todo: { colour: 'var(--color-status-todo)', filled: 0, dashes: '2.2 1.4' },
  inProgress: { colour: 'var(--color-status-progress)', filled: 0.5 },
  done: { colour: 'var(--color-status-done)', filled: 1, sign: 'm4.4 7.2 1.9 1.9 3.5-4' },
  canceled: { colour: 'var(--color-status-todo)', filled: 0, sign: 'm5 5 4 4m0-4-4 4' },
};

/** What was drawn last under a name, for a glyph that is drawn anew because its status has changed. */
const statusGlyphMemory = new Map<string, TaskUiStatus>();

/** The status from which the glyph changes; the same one while it never has. */
function useStatusBefore(status: TaskUiStatus, animKey: string | undefined): TaskUiStatus {
  // Read once, on mounting. Without an `animKey` the lookup under '' finds nothing, as the effect
  // below stores no empty key, and the glyph starts with no change to show.
  const [drawn, setDrawn] = useState(() => ({
    status,
    before: statusGlyphMemory.get(animKey ?? '') ?? status,
  }));
  if (drawn.status !== status) setDrawn({ status, before: drawn.status });
  // Stored after the commit, when a newly mounted glyph has already read the older status.
  useEffect(() => {
    if (animKey) statusGlyphMemory.set(animKey, status);
  }, [animKey, status]);
  return drawn.before;
}

interface StatusIconProps {
  status: TaskUiStatus;
  size?: number;
  /** Names what the status belongs to, where the glyph is drawn anew after a change, as in another list. */
  animKey?: string;
}

export function StatusIcon({ status, size = 14, animKey }: StatusIconProps) {
  const before = useStatusBefore(status, animKey);
  const { colour, filled, dashes, sign } = STATUSES[status];
  // Done waits 0.32s through `--delay`; other statuses start at once.
  const changing = {
    '--colour-before': STATUSES[before].colour,
    '--filled-before': STATUSES[before].filled,
    '--delay': status === 'done' ? '0.32s' : '0s',
  };
  // The key changes with the pair of statuses, so React builds a new element and its animations
  // start from the beginning. The filling is a circle of radius 2 with a stroke 4 wide, which
  // covers a disc of radius 4. With a path length of 1, `filled` 0.5 draws half of it, from the
  // top because of the rotation. It is drawn even at 0 during a change, so that the old filling
  // has something to show on.
  return (
    <svg
      key={`${before} ${status}`}
      className={cn('shrink-0', before !== status && 'status-changing')}
      style={{ color: colour, ...changing } as CSSProperties}
      width={size}
      height={size}
      viewBox="0 0 14 14"
      fill="none"
      aria-hidden
    >
      <circle cx="7" cy="7" r="5.75" stroke="currentColor" strokeWidth="1.5" strokeDasharray={dashes} />
      {(filled > 0 || before !== status) && (
        <circle
          className="status-filled"
          cx="7"
          cy="7"
          r="2"
          stroke="currentColor"
          strokeWidth="4"
          pathLength="1"
          strokeDasharray={`${filled} 1`}
          transform="rotate(-90 7 7)"
        />
      )}
      {sign && (
        <g className="status-disc">
          <circle cx="7" cy="7" r="6.5" fill="currentColor" />
          <path {...line} className="status-sign" stroke="#fff" pathLength="1" d={sign} />
        </g>
      )}
    </svg>
  );
}

interface PriorityLook {
  colour: string;
  drawing: ReactNode;
}

/**
 * Stands outside of `PRIORITIES` because it also serves for names not found there.
 */
const LOW: PriorityLook = { colour: 'text-priority-low', drawing: arrow('m3 5 4 4 4-4') };
const NONE: PriorityLook = { colour: 'text-[#8a8a8a]', drawing: arrow('M1.8 7h1.9M6 7h2M10.3 7h1.9') };
const PRIORITIES: Record<string, PriorityLook> = {
  urgent: {
    colour: 'text-priority-urgent',
    drawing: (
      <>
        <rect x="1" y="1" width="12" height="12" rx="3" fill="currentColor" />
        <path {...line} stroke="#fff" d="M7 4v3.4M7 9.9v.1" />
      </>
    ),
  },
  high: { colour: 'text-priority-high', drawing: arrow('m3 7 4-4 4 4M3 11.5l4-4 4 4') },
  moderate: { colour: 'text-priority-medium', drawing: arrow('m3 9 4-4 4 4') },
};

interface PriorityIconProps {
  priority?: string | null;
  /** Paler, where no priority is the rule. */
  faded?: boolean;
}

export function PriorityIcon({ priority, faded = false }: PriorityIconProps) {
  // Null, undefined and an empty string give `NONE`; "low" and any unlisted name give `LOW`.
  // `faded` affects only the first group.
  const { colour, drawing } = priority ? (PRIORITIES[priority] ?? LOW) : NONE;
  return (
    <svg
      className={cn('shrink-0', colour, faded && !priority && 'text-mute')}
      width="14"
      height="14"
      viewBox="0 0 14 14"
      fill="none"
      aria-hidden
    >
      {drawing}
    </svg>
  );
}
