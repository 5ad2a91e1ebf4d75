import { ArrowDown, CircleAlert, Square } from 'lucide-react';
import { type UIEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { Button, cn, KeyCap } from '../../core/controls';
import { glide } from '../../core/theme/motion';
import { conversation } from './conversation';
import { AssistantMessageView } from './message/AssistantMessageView';

/** So near to the end, in pixels, new words are followed. */
const AT_END = 80;
/** As wide as lines can be read, for all that is said and written. */
export const COLUMN = 'mx-auto w-full max-w-[46rem]';
/** What scrolls leaves its bar 8 px of the space at the right. */
export const SCROLLS = 'scroll-y pr-6 pl-8 max-xl:pr-2 max-xl:pl-4';

/** Shows the end of what is said while it grows, unless the employee has scrolled away from it. */
function useFollowedEnd() {
  const scroller = useRef<HTMLDivElement>(null);
  const [isFollowed, setFollowed] = useState(true);
  const jump = useEffectEvent(() => {
    if (isFollowed && scroller.current) scroller.current.scrollTop = scroller.current.scrollHeight;
  });
  // What is said grows, and the window or the message below it takes room from it.
  const content = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const observer = new ResizeObserver(() => jump());
    for (const { current } of [content, scroller]) if (current) observer.observe(current);
    return () => observer.disconnect();
  }, []);
  const top = useRef(0);
  function follow({ currentTarget: { scrollHeight, scrollTop, clientHeight } }: UIEvent): void {
    const isAtEnd = scrollHeight - scrollTop - clientHeight < AT_END;
    // On the way down to the end it may grow further away.
    if (isAtEnd || scrollTop < top.current) setFollowed(isAtEnd);
    top.current = scrollTop;
  }
  return { scroller, content, follow, isFollowed, setFollowed };
}

/** Why the last message has no answer. */
export function Problem({ className }: { className?: string }) {
  const { messages, error } = useStore(conversation.state);
  const last = messages.at(-1);
  if (!error) return null;
  return (
    <div
      role="alert"
      className={cn(
        'flex items-center gap-3 rounded-lg border border-danger-line bg-danger-tint py-2 pr-2 pl-3 text-sm text-danger-ink',
        className,
      )}
    >
      <CircleAlert className="size-4" />
      <p className="min-w-0 flex-1 whitespace-pre-line wrap-anywhere">{error}</p>
      {last?.role === 'user' && (
        <Button size="sm" variant="outline" onClick={() => conversation.retry(last.id)}>
          Retry
        </Button>
      )}
    </div>
  );
}

export function Messages() {
  const { messages, isRunning } = useStore(conversation.state);
  const { scroller, content, follow, isFollowed, setFollowed } = useFollowedEnd();
  const last = messages.at(-1);
  // A new question is always followed to its answer.
  const [followed, setFollowedQuestion] = useState(last?.id);
  if (last?.isStreaming && last.id !== followed) {
    setFollowedQuestion(last.id);
    setFollowed(true);
  }
  return (
    <div data-messages className="relative flex min-h-0 flex-1">
      <div ref={scroller} onScroll={follow} className={cn(SCROLLS, 'ring-inside min-h-0 flex-1')}>
        <div
          ref={content}
          role="log"
          aria-label="Conversation"
          // What floats above the composer covers nothing.
          className={cn(COLUMN, 'space-y-4 pt-6', isRunning ? 'pb-14' : 'pb-2')}
        >
          {messages.map((message) => (
            <AssistantMessageView
              key={message.id}
              message={message}
              onRetry={conversation.retry}
              mayEdit={conversation.mayAnswerAnew}
              onEdit={conversation.edit}
              onDecision={conversation.decide}
              onUndo={conversation.undo}
              onVote={conversation.vote}
            />
          ))}
          <Problem />
        </div>
      </div>
      <div className="pointer-events-none absolute inset-x-0 bottom-2 flex justify-center gap-2 *:pointer-events-auto">
        {isRunning && (
          <button
            type="button"
            onClick={conversation.stop}
            className="flex h-8 items-center gap-2 rounded-full bg-surface pr-2.5 pl-3 text-sm font-medium shadow-md transition-colors hover:bg-hover"
          >
            <Square className="size-3 fill-current" />
            Stop
            <KeyCap>Esc</KeyCap>
          </button>
        )}
        {!isFollowed && (
          <button
            type="button"
            aria-label="Jump to latest message"
            title="Jump to latest message"
            onClick={() => {
              setFollowed(true);
              scroller.current?.scrollTo({ top: scroller.current.scrollHeight, behavior: glide() });
            }}
            className="grid size-8 place-items-center rounded-full bg-surface text-quiet shadow-md transition-colors hover:text-ink"
          >
            <ArrowDown className="size-4" />
          </button>
        )}
      </div>
    </div>
  );
}
