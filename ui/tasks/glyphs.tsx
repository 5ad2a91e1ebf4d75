import type { ReactNode } from 'react';
import { cn } from '../core/controls';
import type { TaskUiStatus } from './data/status';

interface Glyph {
  colour: string;
  drawing: ReactNode;
}

const ring = { cx: 7, cy: 7, r: 5.75, stroke: 'currentColor', strokeWidth: 1.5 };
const line = { strokeWidth: 1.5, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

const disc = (sign: string) => (
  <>
    <circle cx="7" cy="7" r="6.5" fill="currentColor" />
    <path {...line} stroke="#fff" d={sign} />
  </>
);
const arrow = (d: string) => <path {...line} strokeWidth="1.8" stroke="currentColor" d={d} />;

const STATUSES: Record<TaskUiStatus, Glyph> = {
  todo: { colour: 'text-status-todo', drawing: <circle {...ring} strokeDasharray="2.2 1.4" /> },
  inProgress: {
    colour: 'text-status-progress',
    drawing: (
      <>
        <circle {...ring} />
        <path fill="currentColor" d="M7 3a4 4 0 0 1 0 8z" />
      </>
    ),
  },
  done: { colour: 'text-status-done', drawing: disc('m4.4 7.2 1.9 1.9 3.5-4') },
  canceled: { colour: 'text-status-todo', drawing: disc('m5 5 4 4m0-4-4 4') },
};

const LOW: Glyph = { colour: 'text-priority-low', drawing: arrow('m3 5 4 4 4-4') };
const NONE: Glyph = { colour: 'text-mute', drawing: arrow('M1.8 7h1.9M6 7h2M10.3 7h1.9') };
const PRIORITIES: Record<string, Glyph> = {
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

function Drawn({ colour, drawing, size }: Glyph & { size: number }) {
  return (
    <svg
      className={cn('shrink-0', colour)}
      width={size}
      height={size}
      viewBox="0 0 14 14"
      fill="none"
      aria-hidden
    >
      {drawing}
    </svg>
  );
}

export function StatusIcon({ status, size = 14 }: { status: TaskUiStatus; size?: number }) {
  return <Drawn {...STATUSES[status]} size={size} />;
}

export function PriorityIcon({ priority }: { priority?: string | null }) {
  return <Drawn {...(priority ? (PRIORITIES[priority] ?? LOW) : NONE)} size={14} />;
}
