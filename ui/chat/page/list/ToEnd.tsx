/*
 * Floats two buttons over the lower edge of a list: one to the new messages, there only while some
 * are missed, and one to the end, which carries their number as a badge. Both are placed
 * absolutely, so a positioned ancestor has to hold them.
 */
import { ArrowDown, ChevronDown } from 'lucide-react';
import { UnreadCount } from '../../../core/controls';

/**
 * Where the reader is stays unknown here. Whoever renders the buttons decides when they are
 * needed.
 */
interface ToEndProps {
  /** How many new messages wait below. */
  missed: number;
  onScrollToEnd(): void;
  onShowMissed(): void;
}

/**
 * 99 is still written out, and 100 becomes "99+".
 */
const count = (missed: number): string => (missed > 99 ? '99+' : String(missed));

/** Leads a reader on who is not at the end. */
export const ToEnd = ({ missed, onScrollToEnd, onShowMissed }: ToEndProps) => (
  <>
    {missed > 0 && (
      <button
        type="button"
        title="Jump to new messages"
        onClick={onShowMissed}
        className="absolute bottom-3 left-1/2 inline-flex h-8 -translate-x-1/2 animate-rise items-center gap-1.5 rounded-full bg-surface pr-3.5 pl-3 text-sm font-medium whitespace-nowrap text-brand shadow-md transition-colors hover:bg-brand-tint"
      >
        <ArrowDown className="size-3.5" />
        {missed === 1 ? '1 new message' : `${count(missed)} new messages`}
      </button>
    )}
    <button
      type="button"
      title="Scroll to bottom"
      aria-label={missed > 0 ? `Scroll to bottom, ${count(missed)} new` : 'Scroll to bottom'}
      onClick={onScrollToEnd}
      className="absolute right-8 bottom-3 grid size-8 place-items-center rounded-full bg-surface text-quiet shadow-md transition-colors hover:text-ink max-xl:right-4"
    >
      <ChevronDown className="size-4.5" />
      <UnreadCount count={missed} className="absolute -top-1.5 -right-1.5" />
    </button>
  </>
);
