import { workspaceStore } from '../../core/data/workspace';
import { local } from '../../core/storage/local';
import type { AssistantChat } from '../core/chats';
import type { RunUsage } from '../core/run';
import type { AssistantMessage, ResponseMode } from '../core/types';
import { type AssistantDraft, NO_DRAFT } from './composer/draft';

/** What the assistant's screen shows. */
export interface ConversationState {
  chats: AssistantChat[];
  /** None for a new chat that nothing was written in yet. */
  chatId: string | null;
  messages: AssistantMessage[];
  isRunning: boolean;
  isLoading: boolean;
  /** Nothing of the open chat is on this device, and it could not be loaded. */
  isMissing: boolean;
  error: string;
  /** What the last answer took. */
  usage: RunUsage | null;
  mode: ResponseMode;
  draft: AssistantDraft;
  /** What was sent and is in no chat yet. */
  leaving: readonly AssistantDraft[];
}

const MODE = 'rivive.gpt.mode';
export const keepMode = (mode: ResponseMode): boolean => local.setJson(MODE, mode);

export const NEW_CHAT = {
  chatId: null,
  messages: [],
  isLoading: false,
  isMissing: false,
  error: '',
  usage: null,
};

export const createState = () =>
  workspaceStore<ConversationState>(() => ({
    ...NEW_CHAT,
    chats: [],
    isRunning: false,
    mode: local.getJson<ResponseMode>(MODE) ?? 'auto',
    draft: NO_DRAFT,
    leaving: [],
  }));

export type ConversationStore = ReturnType<typeof createState>;
