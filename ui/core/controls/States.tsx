import { TriangleAlert } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from './Button';
import { cn } from './cn';

const Done = () => (
  <svg className="size-4.5 text-status-done" viewBox="0 0 14 14" fill="none" aria-hidden>
    <circle cx="7" cy="7" r="6.5" fill="currentColor" />
    <path
      d="m4.4 7.2 1.9 1.9 3.5-4"
      stroke="#fff"
      strokeWidth="1.5"
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </svg>
);

const SHEETS = [
  { opacity: 1, width: '100%', line: '62%' },
  { opacity: 0.72, width: '95%', line: '44%' },
  { opacity: 0.44, width: '90%', line: '54%' },
];

/** Three fading rows with a badge on their corner. */
function Rows({ badge, failed }: { badge: ReactNode; failed?: boolean }) {
  return (
    <span className="relative block w-44" aria-hidden>
      {SHEETS.map(({ opacity, width, line }) => (
        <span key={line} data-part="row" className="mx-auto mb-1.5 block" style={{ width }}>
          <span
            className="flex h-8 items-center gap-2.5 rounded-md border border-line bg-surface px-2.5"
            style={{ opacity }}
          >
            <span className="size-3.5 rounded-full border border-dashed border-mute" />
            <span className="h-2 rounded-full bg-track" style={{ width: line }} />
          </span>
        </span>
      ))}
      <span
        data-part="badge"
        className={cn(
          'absolute -top-3 -right-3 grid size-9 place-items-center rounded-full ring-4 ring-surface',
          failed ? 'bg-danger-tint text-danger-ink' : 'bg-brand-tint text-brand',
        )}
      >
        {badge}
      </span>
    </span>
  );
}

interface StateProps {
  title: string;
  text?: ReactNode;
  className?: string;
}

interface EmptyStateProps extends StateProps {
  /** Stands on the corner of the drawing; a tick when left out. */
  icon?: ReactNode;
  /** In place of the usual drawing. */
  drawing?: ReactNode;
  /** Says it aloud, and colours the badge. */
  failed?: boolean;
  /** The next step, as buttons. */
  children?: ReactNode;
}

/** What will stand here, and how it gets there. */
export function EmptyState({
  title,
  text,
  icon = <Done />,
  failed,
  drawing = <Rows badge={icon} failed={failed} />,
  className,
  children,
}: EmptyStateProps) {
  return (
    <div
      role={failed ? 'alert' : undefined}
      className={cn('flex flex-col items-center px-8 py-10 text-center', className)}
    >
      {drawing}
      <h3 className="mt-4 text-base font-semibold wrap-anywhere">{title}</h3>
      {text && <p className="mt-1 max-w-72 text-sm text-balance text-quiet wrap-anywhere">{text}</p>}
      {children && <div className="mt-5 flex flex-wrap justify-center gap-2">{children}</div>}
    </div>
  );
}

interface FailedStateProps extends StateProps {
  /** Stands on the corner of the drawing; a warning sign when left out. */
  icon?: ReactNode;
  onRetry(): void;
  retryLabel?: string;
}

/** What could not be shown; the rest of the page stays as it is. */
export function FailedState({
  icon = <TriangleAlert className="size-4.5" />,
  onRetry,
  retryLabel = 'Retry',
  ...state
}: FailedStateProps) {
  return (
    <EmptyState {...state} icon={icon} failed>
      <Button variant="outline" onClick={onRetry}>
        {retryLabel}
      </Button>
    </EmptyState>
  );
}

interface NoteStateProps extends StateProps {
  icon: ReactNode;
  /** Says it aloud, and colours the icon. */
  failed?: boolean;
  /** The next step, as a small outlined button. */
  children?: ReactNode;
}

/** The same in one row, where a card of a page is empty or failed. */
export function NoteState({ icon, title, text, failed, className, children }: NoteStateProps) {
  return (
    <div
      role={failed ? 'alert' : undefined}
      className={cn('flex items-center gap-3 rounded-lg border border-line px-4 py-3', className)}
    >
      <span className={failed ? 'text-danger-ink' : 'text-faint'}>{icon}</span>
      <div className="min-w-0 flex-1 wrap-anywhere">
        <p className="text-sm font-medium">{title}</p>
        {text && <p className="text-xs text-faint">{text}</p>}
      </div>
      {children}
    </div>
  );
}
