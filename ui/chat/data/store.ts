import { useStore } from 'zustand';
import { forgetOnWorkspaceChange, inThisWorkspace, workspaceStore } from '../../core/data/workspace';
import { buildDmConversationId } from '../../core/realtime';
import { getSessionEmployee } from '../../core/session';
import type { ServerMessage } from './records/payloads';
import { type Change, type ChatId, type ChatState, NO_CHATS } from './state/chats';

/** What this window knows of the chats. Every list and every count is chosen from it. */
export const chatStore = workspaceStore<ChatState>(() => NO_CHATS);

/** What happens while an answer is under way, for each answer. */
const journals = new Set<Change[]>();

forgetOnWorkspaceChange(() => journals.clear());

/** Lets something happen to the chats. It may be done again to an answer that does not know of it yet. */
export function applyChange(...changes: Change[]): void {
  for (const journal of journals) journal.push(...changes);
  chatStore.setState((state) => changes.reduce((now, change) => change(now), state), true);
}

/**
 * Takes over an answer of the server. What happened to the same part of the state since it was asked for is done to the
 * answer as well, so that nothing is lost and nothing is asked for twice.
 */
export async function mergeResponse<Answer>(
  request: Promise<Answer>,
  take: (state: ChatState, answer: Answer) => ChatState,
  part: (now: ChatState, before: ChatState) => ChatState,
): Promise<Answer> {
  const journal: Change[] = [];
  journals.add(journal);
  try {
    const answer = await inThisWorkspace(request);
    chatStore.setState((state) => {
      const now = journal.reduce((later, change) => change(later), take(state, answer));
      return part(now, state);
    }, true);
    return answer;
  } finally {
    journals.delete(journal);
  }
}

/** Ends with the change by which something comes true of the chats. */
export const until = (isSo: (state: ChatState) => boolean): Promise<void> =>
  new Promise((resolve) => {
    const stop = chatStore.subscribe((state) => {
      if (!isSo(state)) return;
      stop();
      resolve();
    });
  });

/** The signed-in employee; 0 for nobody. */
export const me = (): number => getSessionEmployee()?.id ?? 0;

/** The signed-in employee as their own messages name them. */
export function self() {
  const { name = 'You', profile_image } = getSessionEmployee() ?? {};
  return { id: me(), name, avatar: profile_image ?? '' };
}

/** Chooses from the chats. What `choose` returns must be there already: a new object each time is drawn for ever. */
export const useChats = <T>(choose: (state: ChatState) => T): T => useStore(chatStore, choose);

/** The chat that a message stands in: its channel, or the conversation of its sender and its receiver. */
export function chatOfMessage({ group_id, sender_id, receiver_id }: ServerMessage): ChatId | undefined {
  if (group_id) return { groupId: Number(group_id) };
  if (!sender_id || !receiver_id) return undefined;
  return { conversationId: buildDmConversationId(Number(sender_id), Number(receiver_id)) };
}
