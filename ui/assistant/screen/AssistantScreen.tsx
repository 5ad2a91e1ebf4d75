/*
 * Lays out the assistant's screen: chat history at the side or in a drawer, a header, the messages
 * or a greeting, and the composer below. What it shows comes from the shared conversation store,
 * and what is pressed goes back to that object's methods; only the history's visibility is kept in
 * the component. On opening, a request handed over by another screen comes first, and otherwise
 * the day's briefing may be sent once the account is known. Several effects keep the focus in a
 * field, so that typing can go on after a button or an answer has disappeared.
 */
import { FileDown, LoaderCircle, PanelLeftOpen, SquarePen } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { cn, DropNotice, FailedState, IconButton, SideDrawer } from '../../core/controls';
import { local } from '../../core/storage/local';
import { saveFile } from '../../core/storage/save-file';
import { toast } from '../../core/toast';
import { useFileDrop } from '../../core/uploads/use-file-drop';
import { takeHandOver } from '../../core/window/assistant-hand-over';
import { isTypingIn } from '../../core/window/layers';
import { placeBeside, useWriteOn } from '../../core/window/use-write-on';
import { accountIsKnown, getAssistantSyncStatus } from '../backend/sync';
import { useWaitingApprovals } from '../core/decisions';
import type { RunUsage } from '../core/run';
import { isDailyBriefingDue, markDailyBriefingDone } from '../core/settings';
import { safeDocumentFileName } from '../documents/download';
import { loadAssistantEntities } from '../tools/entities';
import './assistant.css';
import { AssistantComposer } from './composer/AssistantComposer';
import { conversation } from './conversation';
import { Greeting, Starters } from './Greeting';
import { AssistantHistorySidebar } from './history/AssistantHistorySidebar';
import { COLUMN, Messages, SCROLLS } from './Messages';
import type { ConversationState } from './state';
import { exportChatMarkdown } from './stored';
import { DAILY_BRIEFING_PROMPT } from './turn';
import { useChatList } from './use-chat-list';

const HISTORY_OPEN = 'rivive.gpt.historyOpen';

/** An answer tells it anew with every word. */
const counts = new Intl.NumberFormat();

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
  // Parts that don't apply become false and are filtered out before the lines are joined. The time
  // to the first token is compared with undefined, so 0 still gets its line; 1,234 ms reads "first
  // token 1.2s".
  return [
    `effort: ${effort}`,
    `input ${counts.format(inputTokens)}${exact ? '' : ' (est.)'}`,
    `cached ${counts.format(cachedInputTokens)}`,
    `output ${counts.format(outputTokens)}`,
    reasoningTokens > 0 && `reasoning ${counts.format(reasoningTokens)}`,
    ttftMs !== undefined && `first token ${(ttftMs / 1000).toFixed(1)}s`,
    `${tokensPerSecond.toFixed(0)} tok/s`,
    entityCount > 0 && `${entityCount} workspace records`,
    droppedTurns > 0 && `${droppedTurns} oldest messages out of context`,
  ]
    .filter(Boolean)
    .join('\n');
}

function Footer() {
  // Taking the usage alone spares this line a redraw with each word of an answer.
  const usage = useStore(conversation.state, (state) => state.usage);
  return (
    <p
      className="flex min-h-8 items-center justify-center text-center text-xs text-faint"
      title={usage ? usageDetails(usage) : undefined}
    >
      Rivive can make mistakes. Check important details.
      {usage && ` · ${(usage.elapsedMs / 1000).toFixed(1)}s`}
      {usage && usage.droppedTurns > 0 && ' · older messages trimmed'}
    </p>
  );
}

async function exportChat(title: string): Promise<void> {
  // Read at the moment of the click. The screen itself doesn't follow the messages, so it has none
  // to hand over.
  const { messages } = conversation.state.getState();
  const file = new Blob([exportChatMarkdown(title, messages)], { type: 'text/markdown' });
  try {
    await saveFile(file, `${safeDocumentFileName(title, 'chat')}.md`, {
      name: 'Markdown',
      extensions: ['md'],
    });
  } catch (error) {
    // Nobody waits for this function, so a failure has to be told here.
    toast.error('Couldn’t save the chat', (error as Error).message);
  }
}

/** Does what another screen has asked for, and returns whether there was something. */
function followHandOver(): boolean {
  // Handed-over requests are taken before anything else is decided. A prompt starts a new chat
  // even if a chat was named with it, as it is handled last.
  const { chatId, prompt } = takeHandOver();
  if (chatId) void conversation.open(chatId);
  if (prompt) {
    conversation.startNew();
    void conversation.send(prompt, { ownWords: '' });
  }
  // True keeps the briefing from being considered on this opening.
  return Boolean(chatId || prompt);
}

/** A chat that has been open since another day makes way for the briefing of this one. */
function leaveOldChat(): void {
  const { chats, chatId, isRunning } = conversation.state.getState();
  const open = chats.find(({ id }) => id === chatId);
  // Local calendar days are compared, not 24 hours: a chat last changed at 23:50 is old at 00:10.
  // A chat that isn't in the list counts as not old and stays.
  const isOld = open && new Date(open.updatedAt).toDateString() !== new Date().toDateString();
  if (isOld && !isRunning) conversation.startNew();
}

/**
 * The header holds two of these, of which the width of the window shows at most one: the narrow
 * one opens the drawer, the wide one brings back the sidebar.
 */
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

/** What stands around the messages. It stays as it is while an answer is written. */
const frameOf = ({ messages, usage, error, ...state }: ConversationState) => ({
  ...state,
  hasMessages: messages.length > 0,
  question: messages.findLast(({ role }) => role === 'user')?.id,
});

/**
 * Holds the frame around the conversation and the effects that belong to opening it. The messages
 * are left to a component of their own, because this one is not redrawn for each word.
 */
export function AssistantScreen() {
  // What was left half-written stands there before its field takes the focus, which then finds its place in it.
  useState(() => conversation.writing.goOn());
  // frameOf builds a new object each time, so its fields have to be compared one by one. Without
  // that, each change in the store would count as a change here.
  const { chats, chatId, hasMessages, question, isRunning, isLoading, isMissing, mode, draft } = useStore(
    conversation.state,
    useShallow(frameOf),
  );
  // Open unless something else was stored; a stored false is kept, since only null and undefined
  // fall back.
  const [isHistoryOpen, setHistoryOpen] = useState(() => local.getJson<boolean>(HISTORY_OPEN) ?? true);
  /** Where the window has no room for it beside the conversation. */
  const [isDrawerOpen, setDrawerOpen] = useState(false);
  const field = useRef<HTMLTextAreaElement>(null);
  const list = useChatList();
  // Dropped files are added behind those already in the draft. Passing the new ones alone would
  // replace them.
  const drop = useFileDrop((files) => conversation.writing.write({ files: [...draft.files, ...files] }));
  const sync = getAssistantSyncStatus();
  // A chat being loaded, or one that failed to load, has no messages either but must not be
  // greeted as a new one.
  const isNew = !hasMessages && !isLoading && !isMissing;
  // Undefined while the chat isn't in the list; the header and the export then use names of their
  // own.
  const title = chats.find(({ id }) => id === chatId)?.title;
  // Whoever was editing a message goes on with that.
  const writeOn = () => (placeBeside(document.body, false)?.field ?? field.current)?.focus();
  const showHistory = (isOpen: boolean) => {
    local.setJson(HISTORY_OPEN, isOpen);
    setHistoryOpen(isOpen);
    // The button that was pressed is gone.
    writeOn();
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: another chat is another one to write in
  useEffect(writeOn, [chatId]);

  // What is typed after a decision goes into the field too.
  useWriteOn(field);

  // biome-ignore lint/correctness/useExhaustiveDependencies: what was pressed to ask again is gone with the old answer
  useEffect(() => {
    // The browser gives the focus to the body when the focused element is removed. Anything else
    // that has it by now was chosen by the employee and keeps it.
    if (document.activeElement === document.body) field.current?.focus();
  }, [question]);

  // Once all is decided, what is typed next is a message.
  const isDecided = useWaitingApprovals() === 0;
  useEffect(() => {
    const focused = document.activeElement;
    // Only a focus left among the messages, as on a decision's button, is moved. A field there,
    // such as that of an edited message, is being typed in and keeps it.
    if (isDecided && focused?.closest('[role="log"]') && !isTypingIn(focused)) field.current?.focus();
  }, [isDecided]);

  // Runs once for each opening. The hand-over is asked first, as the briefing would otherwise
  // start a chat in front of what was requested.
  useEffect(() => {
    // A failed load is passed over, so the screen opens without these records.
    loadAssistantEntities().catch(() => {});
    if (followHandOver() || !isDailyBriefingDue()) return;
    leaveOldChat();
    let isLeft = false;
    void accountIsKnown().then(() => {
      // The state is read anew after the wait, in which a message may have been sent or another
      // chat begun to open. The briefing goes out only if the conversation is still empty.
      const { messages: shown, isLoading: isOpening } = conversation.state.getState();
      // It may be switched off on another device.
      if (isLeft || shown.length > 0 || isOpening || !isDailyBriefingDue()) return;
      // Marked before sending, without waiting for how the answer turns out.
      markDailyBriefingDone();
      void conversation.send(DAILY_BRIEFING_PROMPT, { ownWords: '' });
    });
    // The wait for the account can outlast the screen; this stops a briefing from being sent for
    // one that was left.
    return () => {
      isLeft = true;
    };
  }, []);

  // As an effect event it sees the current isRunning, while the listener below is added just once.
  const pressed = useEffectEvent((event: KeyboardEvent) => {
    const { key, ctrlKey, metaKey, shiftKey, target } = event;
    // A search is left by it.
    const isForSearch = target instanceof HTMLInputElement;
    // With no answer running, Escape falls through to the return and keeps its usual effect. For a
    // new chat the key is lowered first, because Shift makes it "O".
    if (key === 'Escape' && isRunning && !isForSearch) conversation.stop();
    else if ((ctrlKey || metaKey) && shiftKey && key.toLowerCase() === 'o') conversation.startNew();
    else return;
    // Reached just for the keys handled above, so the browser doesn't act on them as well.
    event.preventDefault();
  });
  useEffect(() => {
    const press = (event: KeyboardEvent) => pressed(event);
    // The window hears a key after the elements on its way, so a field that stops the event keeps
    // its Escape to itself.
    window.addEventListener('keydown', press);
    return () => window.removeEventListener('keydown', press);
  }, []);

  // An error of the list is shown on its own; the notice about late uploads waits until that is
  // gone.
  const isUploadLate = !list.error && sync.server && sync.importError;
  // The sidebar and the drawer get the same set, so both act alike. Loading is told only while
  // there are no chats to show, and a reload leaves the present list standing. One chat reads "1
  // chat", none "0 chats".
  const history = {
    chats,
    currentChatId: chatId,
    isLoading: list.state === 'loading' && chats.length === 0,
    loadError: list.error,
    syncLabel:
      list.state === 'ready' ? `${chats.length} chat${chats.length === 1 ? '' : 's'} from Rivive AI` : '',
    notice: isUploadLate ? "Some chats from this device haven't been uploaded yet. They'll be retried." : '',
    onNewChat: () => {
      // Closing the drawer does nothing where the sidebar was used, which lets both share this.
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
    // Collapsing goes through showHistory, so the choice is stored and the focus returns to a
    // field. The drawer's own state is not stored.
    onCollapse: () => showHistory(false),
  };

  // Loading is shown before a failure, a failure before messages, and the greeting when none of
  // these applies. A new chat scrolls as a whole with its composer; otherwise the messages scroll
  // by themselves above it.
  return (
    <div className="flex h-full min-w-0">
      {isHistoryOpen && <AssistantHistorySidebar {...history} />}
      <SideDrawer
        open={isDrawerOpen}
        onClose={() => setDrawerOpen(false)}
        title="Chats"
        className="right-auto left-0 starting:-translate-x-full"
      >
        <AssistantHistorySidebar {...history} isInDrawer />
      </SideDrawer>
      <div {...drop.handlers} className="relative flex min-w-0 flex-1 flex-col">
        {drop.isOver && <DropNotice title="Drop files to upload" />}
        <header className="flex h-head shrink-0 items-center gap-1 border-b border-line pr-3 pl-8 max-xl:pl-4">
          {!isHistoryOpen && <HistoryButton className="max-md:hidden" onClick={() => showHistory(true)} />}
          <HistoryButton className="md:hidden" onClick={() => setDrawerOpen(true)} />
          <h1 className="min-w-0 flex-1 truncate text-lg font-semibold" title={title}>
            {isNew ? 'Rivive' : (title ?? 'New chat')}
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
        <section className={cn('flex min-h-0 flex-1 flex-col', isNew && SCROLLS)}>
          {isLoading ? (
            <p role="status" className="flex flex-1 items-center justify-center gap-2 text-sm text-quiet">
              <LoaderCircle className="size-4 animate-spin" />
              Loading conversation…
            </p>
          ) : isMissing ? (
            <FailedState
              className="flex-1 justify-center"
              title="Couldn't load this conversation"
              onRetry={conversation.reload}
            />
          ) : hasMessages ? (
            <Messages />
          ) : (
            <Greeting />
          )}
          {/* It stays the same one, and with it what is being dictated. */}
          <div className={cn('shrink-0', !isNew && 'px-8 max-xl:px-4')}>
            <div className={COLUMN}>
              <AssistantComposer
                field={field}
                draft={draft}
                onWrite={conversation.writing.write}
                onSay={conversation.writing.say}
                mode={mode}
                onChooseMode={conversation.chooseMode}
                isRunning={isRunning}
                placeholder={isNew ? 'Ask anything' : 'Reply to Rivive…'}
                onSend={conversation.sendDraft}
              />
              {isNew ? <Starters field={field} /> : <Footer />}
            </div>
          </div>
        </section>
      </div>
    </div>
  );
}
