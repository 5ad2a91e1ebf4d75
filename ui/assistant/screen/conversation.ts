import { forgetOnWorkspaceChange } from '../../core/data/workspace';
import { getSessionEmployee } from '../../core/session';
import { SESSION } from '../../core/storage/keys';
import { local } from '../../core/storage/local';
import { overReload } from '../../core/storage/over-reload';
import { pushRecentItem } from '../../core/storage/recents';
import { closeTurn, newTurnId } from '../backend/client';
import { loadAssistantChat, serverConversationRef } from '../backend/sync';
import { markAssistantActionUndone, recordAnswerFeedback } from '../core/actions';
import {
  deleteAssistantChat,
  listAssistantChats,
  loadAssistantChatMessages,
  newChatId,
  onChatStored,
  renameAssistantChat,
  saveAssistantChat,
} from '../core/chats';
import { Decisions, waitingApprovals } from '../core/decisions';
import { describeAssistantError } from '../core/describe-error';
import { generateChatTitle, runAssistantTurn } from '../core/run';
import { currentScope, type WorkspaceScope } from '../core/scope';
import type { AssistantMessage, ResponseMode, ToolStep, ToolUndo } from '../core/types';
import { messageOf } from './composer/draft';
import { rescueEdits } from './composer/edits';
import { Writing } from './composer/writing';
import { mayForget } from './may-forget';
import { type ConversationState, createState, keepMode, NEW_CHAT } from './state';
import { NO_REPLY, replyAfter, stepsAfter, stepsWhenStopped } from './steps';
import { asShown, openStored, toStoredMessage } from './stored';
import { DAILY_BRIEFING_PROMPT, messageOfReply, type SendOptions, stopped, type Turn } from './turn';

/** What is said with the assistant on its screen: one chat at a time, and one answer. */
class Conversation {
  readonly state = createState();
  readonly writing = new Writing(this.state);
  #turn: Turn | null = null;
  #opening: Promise<void> | null = null;
  /** Another one whenever the employee turns to another chat. */
  #visit = {};
  /** The chat that was open when the page was loaded anew. */
  #left: string | null = overReload('assistant.chat', () => this.#now.chatId ?? this.#left) ?? null;
  /** Ends when the message that was written last is on its way. */
  #sending = Promise.resolve();
  readonly #decisions = new Decisions((count) => waitingApprovals.setState(count, true));
  readonly #undos = new Map<string, ToolUndo>();

  readonly #keepUndo = (step: string, undo: ToolUndo): void => void this.#undos.set(step, undo);

  get #now(): ConversationState {
    return this.state.getState();
  }

  readonly chooseMode = (mode: ResponseMode): void => {
    keepMode(mode);
    this.state.setState({ mode });
  };

  /** Files may take a while to read. What is written meanwhile is another message, and follows this one. */
  readonly sendDraft = async (): Promise<void> => {
    const draft = this.writing.take();
    const visit = this.#visit;
    const { signal } = currentScope();
    const reading = messageOf(draft);
    const sending = this.#sending.then(async () => {
      const { text, ...message } = await reading;
      if (signal.aborted) return {};
      if (this.#visit !== visit) this.writing.giveBack(draft);
      else if (text) return { answered: this.send(text, { ...message, draft }) };
      else {
        this.state.setState({ error: message.note });
        this.writing.hasLeft(draft);
      }
      return {};
    });
    this.#sending = sending.then(() => {});
    await (await sending).answered;
  };

  #titleOf(chatId: string): string | undefined {
    return this.#now.chats.find(({ id }) => id === chatId)?.title;
  }

  readonly readChats = (): void => this.state.setState({ chats: listAssistantChats() });

  #save(
    chatId: string,
    messages: readonly AssistantMessage[],
    { scope, signal }: WorkspaceScope,
    mirror = true,
  ): void {
    // Anyone who signed out has nothing left here. A session that ended by itself takes nothing along.
    const hasExpired = local.get(SESSION.hasExpired) !== null;
    if (signal.aborted && !getSessionEmployee() && !hasExpired) return;
    const stored = messages.filter(({ isStreaming }) => !isStreaming).map(toStoredMessage);
    saveAssistantChat(chatId, stored, { mirror, scope });
    this.readChats();
  }

  /** Ends when the answer is there, or could not be had. */
  async send(text: string, options: SendOptions = {}): Promise<void> {
    // Two quick presses must not begin two answers.
    const before = this.#turn;
    const turn: Turn = {
      stopping: new AbortController(),
      settled: Promise.resolve(),
      asked: [],
      isAnew: options.history !== undefined,
      reply: NO_REPLY,
    };
    this.#turn = turn;
    turn.settled = this.#answer(text, options, turn, before);
    await turn.settled;
    if (this.#turn !== turn) return;
    this.#turn = null;
    this.state.setState({ isRunning: false });
  }

  async #answer(
    text: string,
    { attachments = [], ownWords, history, note = '', draft }: SendOptions,
    turn: Turn,
    before: Turn | null,
  ): Promise<void> {
    const workspace = currentScope();
    const visit = this.#visit;
    before?.stopping.abort();
    await before?.settled;
    // What is sent to a chat that is still being opened follows all that was said in it.
    await this.#opening;
    if (this.#now.isMissing) await this.reload();
    if (workspace.signal.aborted) return;
    // Without what was said before, the answer would go astray.
    if (this.#visit !== visit || this.#now.isMissing) {
      if (draft) this.writing.giveBack(draft);
      return;
    }
    const { signal } = turn.stopping;
    const base = history ?? this.#now.messages;
    const chatId = this.#now.chatId ?? newChatId();
    const turnId = newTurnId();
    const at = Date.now();
    const question: AssistantMessage = {
      id: `u-${at}`,
      role: 'user',
      content: text,
      ...(ownWords !== undefined && { ownWords }),
      ...(attachments.length > 0 && { attachments }),
    };
    const id = `a-${at}`;
    const waiting: AssistantMessage = {
      id,
      role: 'assistant',
      content: '',
      isStreaming: true,
      startedAt: at,
    };
    turn.asked = [...base, question];
    this.state.setState({ chatId, messages: [...turn.asked, waiting], isRunning: true, error: note });
    // The page may end in any way before the answer does. The server gets both together.
    this.#save(chatId, turn.asked, workspace, false);
    if (draft) this.writing.hasLeft(draft);

    let frame = 0;
    let hasEnded = false;
    let thoughtMs: number | undefined;
    const asMessage = (more: Partial<AssistantMessage>): AssistantMessage =>
      messageOfReply(turn.reply, { id, ...(thoughtMs !== undefined && { thoughtMs }), ...more }, turn.asked);
    const draw = () => {
      frame = 0;
      this.#change(id, () => asMessage({ isStreaming: true, startedAt: at }));
    };
    const finish = (more: Partial<AssistantMessage>) => {
      cancelAnimationFrame(frame);
      hasEnded = true;
      const isEmpty = !turn.reply.text && turn.reply.steps.length === 0;
      const messages = [...turn.asked, ...(isEmpty ? [] : [asMessage({ turnId, ...more })])];
      if (this.#now.chatId === chatId) this.state.setState({ messages });
      this.#save(chatId, messages, workspace);
    };

    try {
      const answer = runAssistantTurn({
        history: base.filter(({ content, attachments: files }) => content || files?.length),
        message: text,
        ownWords,
        mode: this.#now.mode,
        attachments,
        chatId,
        signal,
        turnId,
        feature: text === DAILY_BRIEFING_PROMPT ? 'briefing' : 'chat',
        conversationRef: serverConversationRef(chatId) ?? chatId,
        onEvent: (event) => {
          if (hasEnded) {
            // What was approved is carried out to its end also when the answer was stopped.
            if (event.type === 'tool-end' && !event.denied)
              this.#changeSteps(chatId, event.id, workspace, (steps) =>
                stepsAfter(steps, event, this.#keepUndo),
              );
            return;
          }
          turn.reply = replyAfter(turn.reply, event, this.#keepUndo);
          // The employee's time to decide is no time to think.
          const hasAsked = turn.reply.steps.some(({ preview }) => preview !== undefined);
          if (event.type === 'text-reset') thoughtMs = undefined;
          else if (event.type === 'text' && !hasAsked) thoughtMs ??= Date.now() - at;
          frame ||= requestAnimationFrame(draw);
        },
        requestApproval: (step) => this.#decisions.waitFor(step.id, signal),
      });
      const result = await Promise.race([answer, stopped(signal)]);
      turn.reply = { ...turn.reply, text: result.text };
      if (!result.text) throw new Error('Rivive had no answer. Please try again.');
      finish({});
      if (this.#now.chatId === chatId) this.state.setState({ usage: result.usage });
      void closeTurn(turnId);
      if (base.length === 0 && result.text) void this.#nameChat(chatId, text, result.text, turnId, workspace);
    } catch (error) {
      const isStopped = signal.aborted || (error as Error).name === 'AbortError';
      turn.reply = { ...turn.reply, steps: stepsWhenStopped(turn.reply.steps) };
      // Half an answer is known as such also when the chat is opened again.
      finish(isStopped || turn.reply.text ? { stopped: true } : {});
      void closeTurn(turnId, isStopped);
      if (!isStopped && this.#now.chatId === chatId)
        this.state.setState({ error: describeAssistantError(error) });
    }
  }

  async #nameChat(
    chatId: string,
    question: string,
    reply: string,
    turnId: string,
    workspace: WorkspaceScope,
  ): Promise<void> {
    const ref = serverConversationRef(chatId) ?? chatId;
    // Whoever corrects the first question keeps the name that they have given the chat.
    if (this.#now.chats.some(({ id, isNamed }) => id === chatId && isNamed)) return;
    const before = this.#titleOf(chatId);
    const title = await generateChatTitle(question, reply, turnId, ref);
    // The employee may have found a better one.
    if (!title || workspace.signal.aborted || this.#titleOf(chatId) !== before) return;
    renameAssistantChat(chatId, title);
    this.readChats();
  }

  readonly decide = this.#decisions.decide;

  #change(id: string, change: (message: AssistantMessage) => AssistantMessage): void {
    const changed = (messages: AssistantMessage[]) =>
      messages.map((message) => (message.id === id ? change(message) : message));
    this.state.setState(({ messages }) => ({ messages: changed(messages) }));
    // An answer that is being written is kept with them.
    if (this.#turn) this.#turn.asked = changed(this.#turn.asked);
  }

  /** Changes what a card tells, also where the employee has gone on to another chat meanwhile. */
  #changeSteps(
    chatId: string | null,
    step: string,
    { scope, signal }: WorkspaceScope,
    change: (steps: ToolStep[]) => ToolStep[],
  ): void {
    if (!chatId) return;
    const isOpen = this.#now.chatId === chatId && !this.#now.isLoading;
    const messages = isOpen ? this.#now.messages : loadAssistantChatMessages(chatId, scope);
    const message = messages.find(({ tools }) => tools?.some(({ id }) => id === step));
    if (!message) return;
    const changed = { ...message, tools: change(message.tools ?? []) };
    if (isOpen) this.#change(message.id, () => changed);
    const all = messages.map((one) => (one === message ? changed : one));
    this.#save(chatId, all, { scope, signal });
  }

  #saveShown(): void {
    const { chatId, messages } = this.#now;
    if (chatId) this.#save(chatId, messages, currentScope());
  }

  readonly undo = async (step: string): Promise<void> => {
    const undo = this.#undos.get(step);
    if (!undo) return;
    this.#undos.delete(step);
    const { chatId } = this.#now;
    const workspace = currentScope();
    let changes: Partial<ToolStep>;
    try {
      const summary = await undo.run();
      markAssistantActionUndone(step, summary);
      changes = { status: 'undone', summary };
    } catch (error) {
      changes = { summary: `Couldn't undo: ${(error as Error).message}` };
    }
    const changed = (steps: ToolStep[]) =>
      steps.map((one) => (one.id === step ? { ...one, ...changes, undoLabel: undefined } : one));
    // The assistant may still be writing about it.
    if (this.#turn) this.#turn.reply = { ...this.#turn.reply, steps: changed(this.#turn.reply.steps) };
    this.#changeSteps(chatId, step, workspace, changed);
  };

  /** To be asked before a message is answered anew: what was said after it goes. */
  readonly mayAnswerAnew = (messageId: string): Promise<boolean> => {
    const { messages } = this.#now;
    return mayForget(messages.slice(messages.findIndex(({ id }) => id === messageId) + 1));
  };

  /** Has a message answered again, and what came after it forgotten. */
  readonly retry = async (messageId: string): Promise<void> => {
    if (!(await this.mayAnswerAnew(messageId))) return;
    const { messages } = this.#now;
    const index = messages.findIndex(({ id }) => id === messageId);
    const asked = messages[index]?.role === 'user' ? index : index - 1;
    const { role, content = '', attachments, ownWords } = messages[asked] ?? {};
    if (role === 'user')
      void this.send(content, { attachments, ownWords, history: messages.slice(0, asked) });
  };

  readonly edit = (messageId: string, text: string): void => {
    const { messages } = this.#now;
    const index = messages.findIndex(({ id }) => id === messageId);
    const { attachments } = messages[index] ?? {};
    if (index >= 0) void this.send(text, { attachments, history: messages.slice(0, index) });
  };

  readonly vote = (messageId: string, vote: 'up' | 'down'): void => {
    const { messages } = this.#now;
    const index = messages.findIndex(({ id }) => id === messageId);
    const message = messages[index];
    if (!message) return;
    const question = messages.slice(0, index).findLast(({ role }) => role === 'user')?.content ?? '';
    recordAnswerFeedback({ messageId, vote, question, answer: message.content });
    this.#change(messageId, (one) => ({ ...one, vote }));
    this.#saveShown();
  };

  readonly stop = (): void => this.#turn?.stopping.abort();

  readonly startNew = (): void => {
    this.stop();
    this.#visit = {};
    this.#opening = null;
    this.state.setState(NEW_CHAT);
  };

  readonly open = async (chatId: string): Promise<void> => {
    const title = this.#titleOf(chatId);
    if (title) pushRecentItem({ kind: 'gpt', id: chatId, title, sub: 'Rivive chat' });
    if (chatId === this.#now.chatId) return;
    this.stop();
    this.#visit = {};
    this.state.setState({ ...NEW_CHAT, chatId });
    await this.reload();
  };

  /**
   * Whoever has the page loaded anew, or comes back to a half-written message, writes on in the same chat: the next words say
   * nothing without those before.
   */
  readonly goOn = (): void => {
    const chatId = this.#left ?? this.writing.chatId;
    this.#left = null;
    this.writing.chatId = undefined;
    if (chatId && !this.#now.chatId && this.#titleOf(chatId) !== undefined) void this.open(chatId);
  };

  /** Loads the open chat, which could not be loaded before. */
  readonly reload = async (): Promise<void> => {
    const { chatId } = this.#now;
    if (!chatId) return;
    this.state.setState({ isLoading: true, isMissing: false, error: '' });
    this.#opening = this.#load(chatId);
    await this.#opening;
  };

  async #load(chatId: string): Promise<void> {
    const loaded = await openStored(chatId);
    // Opened twice, it is shown once: the employee may have gone on with it.
    if (this.#now.chatId === chatId && this.#now.isLoading)
      this.state.setState({ ...loaded, isLoading: false });
  }

  /** Brings what was said in the open chat on another device. */
  readonly catchUp = async (): Promise<void> => {
    const { chatId, isLoading, isMissing } = this.#now;
    if (!chatId || isLoading || this.#turn) return;
    if (isMissing) return this.reload();
    if (!this.#titleOf(chatId)) return this.follow(chatId);
    const { signal } = currentScope();
    await loadAssistantChat(chatId).catch(() => {});
    if (!signal.aborted) this.follow(chatId);
  };

  /** Another window or device has gone on with a chat, or deleted it. */
  readonly follow = (chatId: string): void => {
    this.readChats();
    const { chatId: open, isLoading, messages } = this.#now;
    if (chatId !== open || isLoading) return;
    if (!this.#titleOf(chatId)) return void this.remove(chatId);
    const stored = loadAssistantChatMessages(chatId);
    // It has only left the device, to make room.
    if (stored.length === 0) return;
    const said = asShown(stored, messages);
    const question = this.#turn?.asked.at(-1);
    if (!this.#turn || !question) this.state.setState({ messages: said });
    else if (!this.#turn.isAnew) {
      this.#turn.asked = [...said.filter(({ id }) => id !== question.id), question];
      this.state.setState({ messages: [...this.#turn.asked, ...messages.slice(-1)] });
    }
  };

  readonly rename = (chatId: string, title: string): void => {
    renameAssistantChat(chatId, title, true);
    this.readChats();
  };

  readonly remove = async (chatId: string): Promise<void> => {
    const { scope } = currentScope();
    if (chatId === this.#now.chatId) {
      this.startNew();
      // What there is of its answer is still kept, which would bring the chat back.
      await this.#turn?.settled;
    }
    deleteAssistantChat(chatId, scope);
    this.readChats();
  };
}

/** It goes on while another screen is open: an answer comes to its end, and an action still waits for the employee. */
export const conversation = new Conversation();
rescueEdits(conversation.state, conversation.writing);
forgetOnWorkspaceChange(conversation.stop);
onChatStored(conversation.follow);
// What was asked and answered so far is kept also when the page ends.
window.addEventListener('pagehide', conversation.stop);
