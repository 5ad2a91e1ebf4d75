/*
 * Turns the progress of a reply's reasoning into one line of text, with the reasoning itself
 * underneath when there is any. While the assistant thinks, a timer renders the component again so
 * that the seconds move on; afterwards the line is made from the measured duration. Whether it is
 * open is worked out on each render from the text, the thinking state and the last click.
 */
import { ChevronRight } from 'lucide-react';
import { memo, useEffect, useState } from 'react';
import { MarkdownMessage } from '../../../chat';
import { cn } from '../../../core/controls';
import '../assistant.css';

/**
 * Looking four times a second shows a new second at most about 250 ms late. A tick of a full
 * second could drift and skip a number.
 */
const TICK_MS = 250;
/** A shorter wait needs no clock. */
const SHOWN_FROM = 2;

interface ThinkingDisclosureProps {
  /** The reasoning. */
  text?: string;
  isThinking: boolean;
  startedAt?: number;
  durationMs?: number;
  waitingApproval?: boolean;
  /** Begins closed, and opens only by hand. */
  collapsed?: boolean;
}

function useElapsed(isRunning: boolean, startedAt?: number): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (!isRunning) return;
    const timer = setInterval(() => setNow(Date.now()), TICK_MS);
    return () => clearInterval(timer);
  }, [isRunning]);
  // `now` stands still while nothing runs, so a later `startedAt` can lie ahead of it; the lower
  // bound turns that into 0. A start at 10000 and a `now` of 12900 give 2.
  return startedAt ? Math.max(0, Math.floor((now - startedAt) / 1000)) : 0;
}

/**
 * Rounds, but never below one: 400 ms gives "1 second", 1500 ms gives "2 seconds".
 */
export function thoughtText(durationMs?: number): string {
  if (durationMs === undefined) return 'Thought for a few seconds';
  const seconds = Math.max(1, Math.round(durationMs / 1000));
  return `Thought for ${seconds} second${seconds === 1 ? '' : 's'}`;
}

/** How long the assistant thinks, and what. */
export const ThinkingDisclosure = memo(function ThinkingDisclosure({
  text = '',
  isThinking,
  startedAt,
  durationMs,
  waitingApproval,
  collapsed,
}: ThinkingDisclosureProps) {
  const elapsed = useElapsed(isThinking, startedAt);
  /** Unless the employee has decided it is open while the assistant thinks aloud. */
  const [chosen, setChosen] = useState<boolean>();
  const hasText = text.trim() !== '';
  // Until the first click `chosen` is undefined, so the text opens during thinking and closes by
  // itself at the end. After a click, the choice holds in both cases.
  const isOpen = hasText && (chosen ?? (!collapsed && isThinking));
  const seconds = elapsed >= SHOWN_FROM ? ` ${elapsed}s` : '';
  const label = isThinking ? (
    <span className="thinking">
      {waitingApproval ? 'Waiting for your approval' : 'Thinking…'}
      {/* Nobody wants to have each second read out. */}
      {!waitingApproval && <span aria-hidden>{seconds}</span>}
    </span>
  ) : (
    thoughtText(durationMs)
  );
  if (!hasText) return <p className="flex h-6 items-center text-sm text-quiet">{label}</p>;
  return (
    <div>
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => setChosen(!isOpen)}
        className="-ml-1 flex h-6 items-center gap-1 rounded-sm px-1 text-sm text-quiet transition-colors hover:text-ink"
      >
        {label}
        <ChevronRight
          className={cn('size-3.5 text-faint transition-transform duration-base', isOpen && 'rotate-90')}
        />
      </button>
      {isOpen && (
        <div className="mt-1.5 border-l-2 border-line pl-3 text-sm text-quiet wrap-anywhere">
          <MarkdownMessage text={text} />
        </div>
      )}
    </div>
  );
});
