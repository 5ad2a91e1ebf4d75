import { Check, Copy, X } from 'lucide-react';
import { memo } from 'react';
import { MarkdownMessage } from '../../chat';
import { Button, cn, IconButton, Mark, useCopy } from '../../core/controls';
import { ThinkingDisclosure } from '../screen/run/ThinkingDisclosure';
import { ToolSteps } from '../screen/run/ToolSteps';
import { type ChatAgentRun, isOver, isWaiting } from './progress';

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
  const { isCopied, copy } = useCopy(text);
  return (
    <div className="rounded-md border border-line p-2.5">
      <p className="text-sm text-danger-ink">Couldn't post the reply: {error || 'unknown error'}</p>
      <div className="mt-1.5 text-base wrap-anywhere">
        <MarkdownMessage text={text} codeFullWidth />
      </div>
      <Button size="sm" variant="outline" className="mt-2" onClick={copy}>
        {isCopied ? <Check /> : <Copy />}
        {isCopied ? 'Copied' : 'Copy'}
      </Button>
    </div>
  );
}

interface ChatAgentRunCardProps {
  run: ChatAgentRun;
  /** Where the answer goes. */
  place: 'thread' | 'chat';
  onDecision(stepId: string, isApproved: boolean): void;
  onClose(): void;
}

/** What the assistant does after it was tagged in a chat. Only whoever tagged it sees this. */
export const ChatAgentRunCard = memo(({ run, place, onDecision, onClose }: ChatAgentRunCardProps) => {
  const { status, steps, reasoning, text, startedAt, thoughtMs, error } = run;
  const isActive = !isOver(run);
  const asks = isWaiting(run);
  return (
    <section
      aria-label="Rivive"
      className="scroll-y min-h-16 space-y-2.5 rounded-lg border border-line bg-surface p-2.5 pl-3 shadow-sm"
    >
      <header className="flex items-center gap-2 text-sm">
        <Mark className="size-4 shrink-0 text-brand" />
        <span className="font-medium">Rivive</span>
        <span
          role="status"
          className={cn(
            'min-w-0 flex-1 truncate text-quiet',
            status === 'failed' && 'text-danger-ink',
            asks && 'text-warning-ink',
          )}
        >
          {asks ? 'Waiting for your approval' : statusText(run, place)}
          <span className="text-faint"> · only you see this</span>
        </span>
        <IconButton
          size="sm"
          label={isActive ? 'Stop Rivive' : 'Close'}
          title={isActive ? 'Stop' : 'Close'}
          onClick={onClose}
        >
          <X className="size-3.5" />
        </IconButton>
      </header>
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
      {status === 'not-posted' && text && <UnpostedReply text={text} error={error} />}
      {error && !(status === 'not-posted' && text) && (
        <p className="text-sm text-danger-ink wrap-anywhere">{error}</p>
      )}
    </section>
  );
});
