import { ArrowRight, type LucideIcon, TriangleAlert } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button, cn, EmptyState } from '../../core/controls';

interface PanelProps {
  name: string;
  /** What the heading says where that is more than the name. */
  title?: string;
  Icon: LucideIcon;
  /** Stands right after the heading. */
  badge?: ReactNode;
  /** Stands at the right edge. */
  action?: ReactNode;
  children: ReactNode;
}

/** One of the four fields of Home. Its least height is that of a full one, so that little moves when it is filled. */
export function Panel({ name, title = name, Icon, badge, action, children }: PanelProps) {
  return (
    <section aria-label={name} className="flex min-h-67.75 min-w-0 flex-col bg-surface p-6">
      <header className="flex h-8 shrink-0 items-center gap-2">
        <Icon className="text-faint" />
        <h2 className="truncate text-base font-semibold">{title}</h2>
        {badge}
        <span className="flex-1" />
        {action}
      </header>
      {children}
    </section>
  );
}

/** For the link or button at the right of a panel's heading. */
export const PANEL_ACTION =
  '-mr-2 inline-flex h-7 shrink-0 items-center gap-1 rounded-md px-2 text-sm text-quiet transition-colors hover:bg-hover hover:text-ink';

export const PanelArrow = () => <ArrowRight className="size-3.5" />;

interface NoteProps {
  Icon: LucideIcon;
  title: string;
  text: string;
  failed?: boolean;
  /** The next step, as buttons. */
  children?: ReactNode;
}

/** Fills a panel that has nothing to show. */
export function PanelNote({ Icon, failed, ...words }: NoteProps) {
  const ground = failed ? 'bg-danger-tint text-danger-ink' : 'bg-ground text-quiet';
  return (
    <div role={failed ? 'alert' : undefined} className="grid flex-1 place-content-center">
      <EmptyState
        drawing={
          <span className={cn('grid size-9 place-items-center rounded-full', ground)}>
            <Icon />
          </span>
        }
        className="p-0"
        {...words}
      />
    </div>
  );
}

interface FailedNoteProps {
  /** What could not be loaded, as in "your tasks". */
  what: string;
  onRetry(): void;
}

export function FailedNote({ what, onRetry }: FailedNoteProps) {
  return (
    <PanelNote
      failed
      Icon={TriangleAlert}
      title={`Couldn’t load ${what}`}
      text="Something went wrong. Please try again."
    >
      <Button variant="outline" onClick={onRetry}>
        Retry
      </Button>
    </PanelNote>
  );
}
