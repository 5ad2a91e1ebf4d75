/*
 * Shows one run of the assistant as a card, either among the replies of a thread or as a box of
 * its own. It keeps no run state: everything shown is derived from the run it is given, and the
 * employee's decisions and the wish to stop or close go back through the two callbacks. From top
 * to bottom come the status, the thinking, the tool steps, and then either a reply that could not
 * be posted or a plain error.
 */
import { Check, Copy, X } from 'lucide-react';
import { memo } from 'react';
import { MarkdownMessage } from '../../chat';
import { cn, IconButton, Mark, useCopy } from '../../core/controls';
import { ThinkingDisclosure } from '../screen/run/ThinkingDisclosure';
import { ToolSteps } from '../screen/run/ToolSteps';
import { type ChatAgentRun, isOver, isWaiting } from './progress';

/**
 * Picks the text from a table keyed by status. For 'not-posted' it depends on whether a reply was
 * written: with one the employee learns that it is ready, without one only that nothing was
 * posted.
 */
const statusText = ({ status, text }: ChatAgentRun, place: string): string =>
  ({
    reading: 'Reading the conversation…',
    thinking: 'Working on it…',
    posting: `Posting in the ${place}…`,
    posted: `Replied in the ${place}`,
    'not-posted': text ? 'Reply ready — not posted' : 'Not posted',
    failed: 'Something went wrong',
  })[status];

function UnpostedReply({ text, error }: { text: string; error?: string }) {
  // Copies the reply as it was written, with its Markdown marks, not as it is rendered below.
  const { isCopied, copy } = useCopy(text);
  return (
    <figure className="overflow-hidden rounded-lg border border-line">
      <figcaption className="flex min-h-8.5 items-center gap-2 border-b border-line bg-danger-tint py-1 pr-1 pl-3 text-xs text-danger-ink">
        <span className="min-w-0 flex-1 wrap-anywhere">
          Couldn't post the reply: {error || 'unknown error'}
        </span>
        <button
          type="button"
          onClick={copy}
          className="inline-flex h-6.5 shrink-0 items-center gap-1.5 rounded-sm px-2 font-medium text-ink transition-colors hover:bg-black/5"
        >
          {isCopied ? <Check className="size-3.5" /> : <Copy className="size-3.5" />}
          {isCopied ? 'Copied' : 'Copy'}
        </button>
      </figcaption>
      <div className="px-3 py-2.5 text-base wrap-anywhere">
        <MarkdownMessage text={text} codeFullWidth />
      </div>
    </figure>
  );
}

const Badge = ({ className }: { className: string }) => (
  <span className={cn('grid shrink-0 place-items-center bg-brand text-white', className)}>
    <Mark className="size-3/5" />
  </span>
);

/**
 * The card is memoised, so it skips rendering only while the run and both callbacks stay the same
 * objects. A run changed in place would not show; a changed one has to be a new object.
 */
interface ChatAgentRunCardProps {
  run: ChatAgentRun;
  /** Where the answer goes. */
  place: 'thread' | 'chat';
  /** It stands among the replies of a thread, and not above where the employee writes. */
  isReply: boolean;
  onDecision(stepId: string, isApproved: boolean): void;
  onClose(): void;
}

/** What the assistant does after it was tagged in a chat. Only the employee who tagged it sees this. */
export const ChatAgentRunCard = memo(
  ({ run, place, isReply, onDecision, onClose }: ChatAgentRunCardProps) => {
    const { status, steps, reasoning, text, startedAt, thoughtMs, error } = run;
    // Decides whether the button reads Stop or Close. Both call the same onClose, so the owner of
    // the run has to tell the two cases apart.
    const isActive = !isOver(run);
    // Waiting for approval takes precedence over the status text. It also hides the thinking
    // section, unless there is reasoning to show.
    const asks = isWaiting(run);
    // With a reply at hand, the error appears in the caption above it and not again as a
    // paragraph. With an empty text there is nothing to copy, so only the paragraph is shown.
    const isUnposted = status === 'not-posted' && text !== '';
    return (
      <section
        aria-label="Rivive"
        className={isReply ? 'flex gap-3 py-1.25' : 'flex min-h-16 flex-col rounded-lg bg-surface shadow-md'}
      >
        {isReply && <Badge className="mt-0.5 mr-0.75 size-8 rounded-sm" />}
        <div className="flex min-h-0 min-w-0 flex-1 flex-col">
          <header className={cn('flex shrink-0 items-center gap-2', !isReply && 'px-3 py-2.5')}>
            {!isReply && <Badge className="size-5 rounded-full" />}
            <span className="text-base font-semibold">Rivive</span>
            <p className="min-w-0 flex-1 truncate text-xs text-faint">
              <span
                role="status"
                className={cn(
                  'text-quiet',
                  status === 'failed' && 'text-danger-ink',
                  asks && 'text-warning-ink',
                )}
              >
                {asks ? 'Waiting for your approval' : statusText(run, place)}
              </span>{' '}
              · only you see this
            </p>
            <IconButton
              size="sm"
              label={isActive ? 'Stop Rivive' : 'Close'}
              title={isActive ? 'Stop' : 'Close'}
              onClick={onClose}
              className="-my-1 -mr-1"
            >
              <X className="size-4" />
            </IconButton>
          </header>
          <div
            className={cn(
              'space-y-2.5 empty:hidden',
              isReply ? 'mt-1' : 'scroll-y -mt-0.5 min-h-0 pr-1 pb-3 pl-3',
            )}
          >
            {((isActive && !asks) || reasoning) && (
              <ThinkingDisclosure
                text={reasoning}
                isThinking={isActive && !text}
                startedAt={startedAt}
                durationMs={thoughtMs}
                waitingApproval={asks}
                collapsed
              />
            )}
            <ToolSteps steps={steps} onDecision={onDecision} />
            {isUnposted && <UnpostedReply text={text} error={error} />}
            {error && !isUnposted && <p className="text-sm text-danger-ink wrap-anywhere">{error}</p>}
          </div>
        </div>
      </section>
    );
  },
);
