import { ArrowDown, FileDown, LoaderCircle, PanelLeftOpen, Square, SquarePen } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { Button, cn, IconButton, KeyCap, SideDrawer } from '../../core/controls';
import { saveFile } from '../../core/save-file';
import { useAuthContext } from '../../core/session';
import { local } from '../../core/storage/local';
import { toast } from '../../core/toast';
import { getAssistantSyncStatus } from '../backend/sync';
import type { RunUsage } from '../core/run';
import { isDailyBriefingDue, markDailyBriefingDone } from '../core/settings';
import { safeDocumentFileName } from '../documents/download';
import { isHandOverWaiting, takeHandOver } from '../hand-over';
import { loadAssistantEntities } from '../tools/entities';
import './assistant.css';
import { AssistantComposer } from './composer/AssistantComposer';
import { conversation, DAILY_BRIEFING_PROMPT } from './conversation';
import { AssistantHistorySidebar } from './history/AssistantHistorySidebar';
import { AssistantMessageView } from './message/AssistantMessageView';
import { greetingForHour, STARTER_PROMPTS } from './starters';
import { exportChatMarkdown } from './stored';
import { useChatList } from './use-chat-list';

const HISTORY_OPEN = 'rivive.gpt.historyOpen';
/** So near to the end, in pixels, new words are followed. */
const AT_END = 80;

const AssistantOrb = () => (
  <span className="orb mx-auto" style={{ '--orb': '96px' } as React.CSSProperties} aria-hidden>
    <span>
      <i />
      <i />
    </span>
  </span>
);

function Greeting() {
  const { employee } = useAuthContext();
  const [firstName] = (employee?.name ?? '').trim().split(/\s+/);
  const greeting = greetingForHour(new Date().getHours());
  return (
    <div className="shrink-0 pt-[16dvh]">
      <AssistantOrb />
      <h2 className="mt-9 mb-8 text-center text-2xl font-semibold text-balance wrap-anywhere">
        <span className="block text-faint">{firstName ? `${greeting}, ${firstName}` : greeting}</span>
        What can I help you with?
      </h2>
      <div className="mx-auto mb-4 max-w-184 px-4">
        <Problem />
      </div>
    </div>
  );
}

function usageDetails({
  effort,
  inputTokens,
  exact,
  cachedInputTokens,
  outputTokens,
  reasoningTokens,
  ttftMs,
  tokensPerSecond,
  entityCount,
  droppedTurns,
}: RunUsage): string {
  return [
    `effort: ${effort}`,
    `input ${inputTokens.toLocaleString()}${exact ? '' : ' (est.)'}`,
    `cached ${cachedInputTokens.toLocaleString()}`,
    `output ${outputTokens.toLocaleString()}`,
    reasoningTokens > 0 && `reasoning ${reasoningTokens.toLocaleString()}`,
    ttftMs !== undefined && `first token ${(ttftMs / 1000).toFixed(1)}s`,
    `${tokensPerSecond.toFixed(0)} tok/s`,
    entityCount > 0 && `${entityCount} workspace records`,
    droppedTurns > 0 && `${droppedTurns} oldest messages out of context`,
  ]
    .filter(Boolean)
    .join('\n');
}

const Footer = ({ usage }: { usage: RunUsage | null }) => (
  <p className="mt-2 text-center text-xs text-faint" title={usage ? usageDetails(usage) : undefined}>
    Rivive can make mistakes. Check important details.
    {usage && ` · ${(usage.elapsedMs / 1000).toFixed(1)}s`}
    {usage && usage.droppedTurns > 0 && ' · older messages trimmed'}
  </p>
);

/** Shows the end of what is said while it grows, unless the employee has scrolled away from it. */
function useFollowedEnd() {
  const scroller = useRef<HTMLDivElement>(null);
  const [isFollowed, setFollowed] = useState(true);
  const jump = useEffectEvent(() => {
    if (isFollowed && scroller.current) scroller.current.scrollTop = scroller.current.scrollHeight;
  });
  const content = (element: HTMLElement | null) => {
    if (!element) return;
    const observer = new ResizeObserver(() => jump());
    observer.observe(element);
    return () => observer.disconnect();
  };
  return { scroller, content, isFollowed, setFollowed };
}

/** Why the last message has no answer. */
function Problem() {
  const { messages, error } = useStore(conversation.state);
  const last = messages.at(-1);
  if (!error) return null;
  return (
    <div
      role="alert"
      className="flex items-center gap-3 rounded-lg border border-danger-line bg-danger-tint py-2 pr-2 pl-3 text-sm text-danger-ink"
    >
      <p className="min-w-0 flex-1 whitespace-pre-line wrap-anywhere">{error}</p>
      {last?.role === 'user' && (
        <Button size="sm" variant="outline" onClick={() => conversation.retry(last.id)}>
          Retry
        </Button>
      )}
    </div>
  );
}

function Messages() {
  const { messages } = useStore(conversation.state);
  const { scroller, content, isFollowed, setFollowed } = useFollowedEnd();
  const last = messages.at(-1);
  // A new question is always followed to its answer.
  const [followed, setFollowedQuestion] = useState(last?.id);
  if (last?.isStreaming && last.id !== followed) {
    setFollowedQuestion(last.id);
    setFollowed(true);
  }
  return (
    <div className="relative flex min-h-0 flex-1">
      <div
        ref={scroller}
        onScroll={({ currentTarget: { scrollHeight, scrollTop, clientHeight } }) =>
          setFollowed(scrollHeight - scrollTop - clientHeight < AT_END)
        }
        className="scroll-y ring-inside min-h-0 flex-1 pr-6 pl-8 max-xl:pr-2 max-xl:pl-4"
      >
        <div ref={content} role="log" aria-label="Conversation" className="mx-auto max-w-184 space-y-7 py-6">
          {messages.map((message) => (
            <AssistantMessageView
              key={message.id}
              message={message}
              onRetry={conversation.retry}
              onEdit={conversation.edit}
              onDecision={conversation.decide}
              onUndo={conversation.undo}
              onVote={conversation.vote}
            />
          ))}
          <Problem />
        </div>
      </div>
      {!isFollowed && (
        <button
          type="button"
          aria-label="Jump to latest message"
          title="Jump to latest message"
          onClick={() => {
            setFollowed(true);
            scroller.current?.scrollTo({ top: scroller.current.scrollHeight, behavior: 'smooth' });
          }}
          className="absolute bottom-3 left-1/2 grid size-8 -translate-x-1/2 place-items-center rounded-full border border-edge bg-surface text-quiet shadow-sm transition-colors hover:text-ink"
        >
          <ArrowDown className="size-4" />
        </button>
      )}
    </div>
  );
}

async function exportChat(title: string): Promise<void> {
  const { messages } = conversation.state.getState();
  const file = new Blob([exportChatMarkdown(title, messages)], { type: 'text/markdown' });
  try {
    await saveFile(file, `${safeDocumentFileName(title, 'chat')}.md`, {
      name: 'Markdown',
      extensions: ['md'],
    });
  } catch (error) {
    toast.error("Couldn't save the chat", (error as Error).message);
  }
}

/** Does what another screen has asked for. */
function followHandOver(): void {
  const { chatId, prompt } = takeHandOver();
  if (chatId) void conversation.open(chatId);
  if (!prompt) return;
  conversation.startNew();
  void conversation.send(prompt);
}

const HistoryButton = ({ className, onClick }: { className: string; onClick(): void }) => (
  <IconButton
    label="Show chat history"
    title="Show history"
    onClick={onClick}
    className={cn('mr-1 -ml-2', className)}
  >
    <PanelLeftOpen className="size-4" />
  </IconButton>
);

export function AssistantScreen() {
  const { chats, chatId, messages, isRunning, isLoading, usage, mode, draft } = useStore(conversation.state);
  const [isHistoryOpen, setHistoryOpen] = useState(() => local.getJson<boolean>(HISTORY_OPEN) ?? true);
  /** Where the window has no room for it beside the conversation. */
  const [isDrawerOpen, setDrawerOpen] = useState(false);
  const field = useRef<HTMLTextAreaElement>(null);
  const list = useChatList(followHandOver);
  const sync = getAssistantSyncStatus();
  const hasMessages = messages.length > 0;
  const title = chats.find(({ id }) => id === chatId)?.title;
  const showHistory = (isOpen: boolean) => {
    local.setJson(HISTORY_OPEN, isOpen);
    setHistoryOpen(isOpen);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: another chat is another one to write in
  useEffect(() => field.current?.focus(), [chatId]);

  const question = messages.findLast(({ role }) => role === 'user')?.id;
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was pressed to ask again is gone with the old answer
  useEffect(() => {
    if (document.activeElement === document.body) field.current?.focus();
  }, [question]);

  useEffect(() => {
    loadAssistantEntities().catch(() => {});
    const { messages: shown, isLoading: isOpening } = conversation.state.getState();
    if (shown.length > 0 || isOpening || isHandOverWaiting() || !isDailyBriefingDue()) return;
    markDailyBriefingDone();
    void conversation.send(DAILY_BRIEFING_PROMPT);
  }, []);

  const pressed = useEffectEvent((event: KeyboardEvent) => {
    const { key, ctrlKey, metaKey, shiftKey, isComposing, target } = event;
    // A search is left by it, and a word that is being composed.
    const isForField = isComposing || target instanceof HTMLInputElement;
    if (key === 'Escape' && isRunning && !isForField) conversation.stop();
    else if ((ctrlKey || metaKey) && shiftKey && key.toLowerCase() === 'o') conversation.startNew();
    else return;
    event.preventDefault();
  });
  useEffect(() => {
    const press = (event: KeyboardEvent) => pressed(event);
    window.addEventListener('keydown', press);
    return () => window.removeEventListener('keydown', press);
  }, []);

  function noticeOfList(): string {
    if (list.error) return `These are the chats on this device. ${list.error}`;
    if (!sync.server || !sync.importError) return '';
    return `Some chats from this device haven't been uploaded yet (${sync.importError}). They'll be retried.`;
  }
  const isKnown = chats.length > 0;
  const history = {
    chats,
    currentChatId: chatId,
    isLoading: list.state === 'loading' && !isKnown,
    loadError: isKnown ? '' : list.error,
    syncLabel:
      list.state === 'ready' ? `${chats.length} chat${chats.length === 1 ? '' : 's'} from Rivive AI` : '',
    notice: noticeOfList(),
    onNewChat: () => {
      setDrawerOpen(false);
      conversation.startNew();
    },
    onOpenChat: (id: string) => {
      setDrawerOpen(false);
      void conversation.open(id);
    },
    onRenameChat: conversation.rename,
    onDeleteChat: conversation.remove,
    onRetry: list.retry,
    onCollapse: () => showHistory(false),
  };

  return (
    <div className="flex h-full min-w-0">
      {isHistoryOpen && <AssistantHistorySidebar {...history} />}
      <SideDrawer open={isDrawerOpen} onClose={() => setDrawerOpen(false)} title="Chats">
        <AssistantHistorySidebar {...history} isInDrawer />
      </SideDrawer>
      <div className="flex min-w-0 flex-1 flex-col">
        <header className="flex h-head shrink-0 items-center gap-1 border-b border-line pr-3 pl-8 max-xl:pl-4">
          {!isHistoryOpen && <HistoryButton className="max-md:hidden" onClick={() => showHistory(true)} />}
          <HistoryButton className="md:hidden" onClick={() => setDrawerOpen(true)} />
          <h1 className="min-w-0 flex-1 truncate text-lg font-semibold" title={title}>
            {hasMessages ? (title ?? 'New chat') : 'Rivive'}
          </h1>
          {hasMessages && (
            <>
              <IconButton
                label="Export chat as Markdown"
                title="Export as Markdown"
                onClick={() => exportChat(title ?? 'Rivive chat')}
              >
                <FileDown className="size-4" />
              </IconButton>
              <IconButton
                label="New chat"
                title="New chat (Ctrl/Cmd+Shift+O)"
                onClick={conversation.startNew}
              >
                <SquarePen className="size-4" />
              </IconButton>
            </>
          )}
        </header>
        <section className={`flex min-h-0 flex-1 flex-col ${hasMessages ? '' : 'scroll-y'}`}>
          {isLoading ? (
            <p role="status" className="flex flex-1 items-center justify-center gap-2 text-sm text-quiet">
              <LoaderCircle className="size-4 animate-spin" />
              Loading conversation…
            </p>
          ) : hasMessages ? (
            <Messages />
          ) : (
            <Greeting />
          )}
          {/* It stays the same one, and with it what is being dictated. */}
          <div className="relative mx-auto w-full max-w-200 shrink-0 px-8 pb-3 max-xl:px-4">
            {isRunning && (
              <Button
                size="sm"
                variant="outline"
                onClick={conversation.stop}
                className="absolute -top-9 right-8 max-xl:right-4"
              >
                <Square className="size-3 fill-current" />
                Stop
                <KeyCap>Esc</KeyCap>
              </Button>
            )}
            <AssistantComposer
              field={field}
              draft={draft}
              onWrite={conversation.write}
              mode={mode}
              onChooseMode={conversation.chooseMode}
              isRunning={isRunning}
              placeholder={hasMessages ? 'Reply to Rivive…' : 'Ask anything'}
              onSend={conversation.sendDraft}
            />
            {hasMessages && <Footer usage={usage} />}
          </div>
          {!hasMessages && !isLoading && (
            <ul className="mx-auto flex max-w-184 flex-wrap justify-center gap-2 px-4 pt-2 pb-8">
              {STARTER_PROMPTS.map(({ Icon, label, prompt }) => (
                <li key={label}>
                  <Button
                    variant="outline"
                    onClick={() => {
                      conversation.write({ text: prompt });
                      requestAnimationFrame(() => {
                        field.current?.focus();
                        field.current?.setSelectionRange(prompt.length, prompt.length);
                      });
                    }}
                  >
                    <Icon className="text-quiet" />
                    {label}
                  </Button>
                </li>
              ))}
            </ul>
          )}
        </section>
      </div>
    </div>
  );
}
