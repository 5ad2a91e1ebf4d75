/** What the chat page shows at the moment. The parts of the page read it, and change it by the steps below. */
import { useSyncExternalStore } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { forgetOnWorkspaceChange } from '../../core/data/workspace';
import { getSessionEmployee } from '../../core/session';
import { overReload } from '../../core/storage/over-reload';
import { fieldInUse } from '../../core/window/in-use';
import { isTypingIn, leftField } from '../../core/window/layers';
import { isLedToField } from '../../core/window/typed-ahead';
import { isJustLeft, isWrittenAfter } from '../../core/window/written';
import type { ThreadReply } from '../data/records';
import type { ChatMessage } from '../data/records/message';
import { type ChatId, chatKey } from '../data/state/chats';
import { partnerIn } from '../data/state/contacts';
import { draftKey, hasDraft, placeOf } from '../messages/composer/drafts';
import type { AgentTarget } from '../messages/item/types';
import { editKey, readEdit } from '../messages/item/unfinished-edits';
import type { MentionTarget } from '../messages/text/people';
import { isInThread } from '../messages/thread/in-thread';
import { isNothing, isSameChat, readSelection, type Selection } from './selection';

/** A message that the reader is on the way to. */
export interface Target {
  id: string;
  /** Anyone who opened the chat for it sees the chat in any case, and needs no word where the message is gone. */
  isQuiet?: boolean;
  /** The messages around it were loaded. */
  isLoaded?: boolean;
}

/** The answers to a message. They show as soon as the message itself is known. */
export interface OpenThread {
  /** The id of the message, or the thread's own: notices name either. */
  id: string;
  /** For a message that the chat has not loaded. */
  parent?: ChatMessage;
  /** The ids of the replies, once they were shown. */
  replies?: readonly string[];
  /** Nobody asked for it, so it leaves the focus where it is. */
  isUnasked?: boolean;
}

export type ChatTab = 'Chat' | 'Media' | 'Threads' | 'Pins';

/** What stands beside the messages; an open thread stands there as well. */
export type SidePanel =
  { kind: 'find' } | { kind: 'profile'; person: MentionTarget } | { kind: 'agent'; agent: AgentTarget };

export interface ChatView {
  open: Selection;
  /** Nobody chose it, so it leaves the focus where it is: what is being typed was meant for the chat before. */
  isUnasked?: boolean;
  tab: ChatTab;
  target?: Target;
  thread?: OpenThread;
  side?: SidePanel;
  /** The thread whose place a search or the files have taken. It comes back: a reply may be half-written there. */
  behind?: OpenThread;
}

/** A thread goes with its chat. A search goes on in the other one, and a profile stays. */
export function opened(view: ChatView, open: Selection): ChatView {
  if (isSameChat(open, view.open)) return view;
  return { open, tab: 'Chat', side: view.side?.kind === 'find' ? { kind: 'find' } : view.side };
}

/** A thread of the list goes with the list. */
export function tabShown(view: ChatView, tab: ChatTab): ChatView {
  if (tab === view.tab) return view;
  const { thread, side, behind, ...rest } = view;
  const left = view.tab === 'Threads' ? behind : (thread ?? behind);
  return tab === 'Chat' ? { ...rest, tab, thread: left } : { ...rest, tab, behind: left };
}

export const sideClosed = ({ side, behind, ...view }: ChatView): ChatView =>
  side?.kind === 'find' ? { ...view, thread: behind } : { ...view, behind };

export const findToggled = (view: ChatView): ChatView =>
  view.side?.kind === 'find'
    ? sideClosed({ ...view, tab: 'Chat' })
    : { ...view, tab: 'Chat', thread: undefined, side: { kind: 'find' }, behind: view.thread ?? view.behind };

/** Beside its message, or in place of the list of threads. */
export const threadOpened = (view: ChatView, thread: OpenThread): ChatView => ({
  ...view,
  tab: view.tab === 'Threads' ? 'Threads' : 'Chat',
  thread,
  side: undefined,
});

/** A profile may lie over a thread. */
export const profileOpened = (view: ChatView, side: SidePanel): ChatView => ({
  ...view,
  tab: view.tab === 'Threads' ? 'Threads' : 'Chat',
  side,
});

/** The page begins with the chat that was open last. */
const begin = (): ChatView => ({ open: readSelection(), tab: 'Chat' });

/** Another tab may have opened a chat since: one that is loaded anew goes on with its own, and with its thread. */
const left = overReload('chat.left', () => {
  const { open, tab, thread } = asLeft(viewNow());
  return isNothing(open) ? undefined : { open, ...(thread && { tab, thread }) };
});
const store = createStore((): ChatView => ({ ...begin(), ...left }));
forgetOnWorkspaceChange(() => store.setState(begin(), true));

export const viewNow = store.getState;

export const useView = <T>(choose: (view: ChatView) => T): T => useStore(store, choose);

const step =
  <Details extends unknown[]>(change: (view: ChatView, ...details: Details) => ChatView) =>
  (...details: Details): void =>
    store.setState((view) => change(view, ...details), true);

/** A thread that comes back takes the focus only for whoever was writing in it, and not from a message beside it. */
function asLeft(view: ChatView): ChatView {
  const field = fieldInUse();
  return view.thread
    ? { ...view, thread: { ...view.thread, isUnasked: !field || !isInThread(field) } }
    : view;
}

/** In a narrower window a profile or a thread lies over the chat. */
export const hasRoomBeside = window.matchMedia('(width >= 1360px)');

function onRoom(tell: () => void): () => void {
  hasRoomBeside.addEventListener('change', tell);
  return () => hasRoomBeside.removeEventListener('change', tell);
}

/** Whether something lies over the messages: nobody reads there what comes. */
export function useIsCovered(): boolean {
  const hasRoom = useSyncExternalStore(onRoom, () => hasRoomBeside.matches);
  return useView(({ tab, thread, side }) => tab !== 'Chat' || (!hasRoom && Boolean(thread ?? side)));
}

/** More of one chat than anybody goes on with. */
const MOST_THREADS = 9;
/** The threads that stood open, by their chats, the last one last. Another may have taken the place of a half-written reply. */
let threads: Map<string, readonly OpenThread[]> = new Map(
  overReload('chat.threads-left', (): [string, readonly OpenThread[]][] => [...threads]),
);
forgetOnWorkspaceChange(() => {
  threads = new Map();
});
const threadsOf = (chat: ChatId): readonly OpenThread[] => threads.get(chatKey(chat)) ?? [];

export function keepThread(
  chat: ChatId,
  parent: ChatMessage,
  replies: readonly Pick<ThreadReply, 'id'>[],
): void {
  const others = threadsOf(chat).filter(({ id }) => id !== parent.id);
  const thread = { id: parent.id, parent, replies: replies.map(({ id }) => id) };
  threads.set(chatKey(chat), [...others, thread].slice(-MOST_THREADS));
}

export const threadLeftIn = (chat: ChatId): OpenThread | undefined => threadsOf(chat).at(-1);

/** Where half-written texts of a thread are kept: a reply, and edits that somebody was called away from. */
function begunIn({ replies = [] }: OpenThread, reply: string): string[] {
  const edits = replies.map((id) => editKey(id, true)).filter((edit) => isJustLeft(edit) && readEdit(edit));
  return hasDraft(reply) ? [placeOf(reply), ...edits] : edits;
}

/**
 * Whoever comes back to a chat in the middle of a reply, or of its edit, goes on with it: its next words would go to the whole
 * chat. It takes no letter from anyone who was led to the field of the chat, as by a notice.
 */
function withThreadLeft(view: ChatView): ChatView {
  const { groupId, conversationId = '' } = view.open;
  const partner = partnerIn(conversationId, getSessionEmployee()?.id ?? 0);
  const begun = threadsOf(view.open).flatMap((thread) =>
    begunIn(thread, draftKey(partner, groupId, thread.id)).map((place) => ({ thread, place })),
  );
  const [first, ...others] = begun;
  if (!first) return view;
  const { thread, place } = others.reduce(
    (last, other) => (isWrittenAfter(last.place, other.place) ? last : other),
    first,
  );
  // What was sent since in the chat, or in another thread, counts as well.
  const elsewhere = [undefined, ...threadsOf(view.open).map(({ id }) => id)].filter((id) => id !== thread.id);
  const isUnasked =
    isLedToField() ||
    !elsewhere.every((id) => isWrittenAfter(place, placeOf(draftKey(partner, groupId, id))));
  // It would lie over the field in which they write.
  if (isUnasked && !hasRoomBeside.matches) return view;
  return { ...view, thread: { ...thread, isUnasked } };
}

/** Opens a chat, or none. Anyone who has chosen one sees it. */
export const openChat = step(({ side, isUnasked, ...view }, open: Selection) => {
  const kept = hasRoomBeside.matches || side?.kind === 'find' ? side : undefined;
  const next = opened({ ...view, side: kept }, open);
  if (!isSameChat(open, view.open)) return kept?.kind === 'find' ? next : withThreadLeft(next);
  const shown = tabShown(next, 'Chat');
  return hasRoomBeside.matches ? shown : { ...shown, thread: undefined };
}) as (chat: ChatId) => void;
/** Goes on with another chat when the open one has ended for the employee. */
export const moveOn = step((view, open: Selection) => ({ ...opened(view, open), isUnasked: true }));
export const showTab = step((view, tab: ChatTab) => tabShown(asLeft(view), tab));
const toggleFind = step((view) => findToggled(asLeft(view)));
export const openThread = step(threadOpened);
export const openProfile = step((view, person: MentionTarget) =>
  profileOpened(view, { kind: 'profile', person }),
);
export const openAgent = step((view, agent: AgentTarget) => profileOpened(view, { kind: 'agent', agent }));
export const closeThread = step((view) => {
  threads.delete(chatKey(view.open));
  return { ...view, thread: undefined };
});

const isBesideThread = (field?: EventTarget | null): boolean =>
  field instanceof Element && field.matches('[data-chat-input]') && !isInThread(field);

/** The thread behind a search takes no letter from a message that was begun beside the search. */
export const closeSide = step(({ behind, ...view }) => {
  const { activeElement } = document;
  const isUnasked = isBesideThread(isTypingIn(activeElement) ? activeElement : leftField());
  return sideClosed({ ...view, behind: behind && isUnasked ? { ...behind, isUnasked } : behind });
});

/** Whoever writes in the chat sees what they write: a thread goes from over it where there is no room for both. */
function uncover(field: EventTarget | null): void {
  if (isBesideThread(field) && viewNow().thread && !hasRoomBeside.matches) closeThread();
}
hasRoomBeside.addEventListener('change', () => uncover(document.activeElement));
window.addEventListener('input', ({ target }) => uncover(target), { capture: true });

/**
 * Opens the search of the chat; its button closes it for whoever is in it. Whoever is writing a message looks for something else,
 * and has not seen that it is open. So does whoever presses the key again, and would write the next word in the message.
 */
export function turnToFind(isByButton: boolean): void {
  const search = document.querySelector<HTMLInputElement>('[data-find-in-chat]');
  if (search && !(isByButton && search === document.activeElement)) {
    search.focus();
    search.select();
  } else toggleFind();
}

/** Leads to a message of the open chat. */
export const headFor = step((view, target: Target | undefined) => ({ ...view, tab: 'Chat', target }));

/** The page comes back with the messages alone, and with what was half-written. */
export const enterPage = step(withThreadLeft);
const leavePage = step(({ open }) => ({ open, tab: 'Chat' }));

let isShown = false;
/** What goes on once the page is there. */
const waiting = new Set<() => void>();

/** To be called once the page is drawn. Returns the operation for its end. */
export function showPage(): () => void {
  isShown = true;
  for (const goOn of waiting) goOn();
  waiting.clear();
  return () => {
    isShown = false;
    leavePage();
  };
}

/** Until there is a field for whoever was led to a chat from another screen. */
export const untilShown = async (): Promise<void> => {
  if (!isShown) await new Promise<void>((goOn) => waiting.add(goOn));
};
