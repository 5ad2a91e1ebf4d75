import { type LiveList, liveList } from '../../core/data/live-list';
import { forgetOnWorkspaceChange } from '../../core/data/workspace';
import { filesIn } from './records/media';
import type { ServerChatMessage } from './records/server';
import type { Page } from './requests/forms';
import { type MediaKind, mediaRequests } from './requests/media';
import { type ChatId, chatKey } from './state/chats';
import { partnerIn } from './state/contacts';
import { me } from './store';

/** A message with pictures, films or files, as the server sends it. */
export type MediaMessage = ServerChatMessage & { id: number };

const PAGE_SIZE = 20;

const REQUESTS = {
  images: [mediaRequests.getGroupImages, mediaRequests.getDMImages],
  videos: [mediaRequests.getGroupVideos, mediaRequests.getDMVideos],
  files: [mediaRequests.getGroupFiles, mediaRequests.getDMFiles],
} as const;

const lists = new Map<string, LiveList<MediaMessage>>();
export const forgetMedia = (): void => lists.clear();
forgetOnWorkspaceChange(forgetMedia);

async function load({ groupId, conversationId = '' }: ChatId, kind: MediaKind, page: number) {
  const [ofGroup, ofPartner] = REQUESTS[kind];
  const partner = partnerIn(conversationId, me());
  if (!groupId && !partner) return { items: [], hasMore: false };
  const asked = groupId ? ofGroup(groupId, page) : ofPartner(partner as number, page);
  return (await asked) as Page<MediaMessage>;
}

/** The pictures, films or files of a chat, the newest first. The list follows what is sent and taken back. */
export function mediaList(chat: ChatId, kind: MediaKind): LiveList<MediaMessage> {
  const key = `${kind} ${chatKey(chat)}`;
  const known = lists.get(key);
  if (known) return known;
  const list = liveList<MediaMessage>(PAGE_SIZE, (page) => load(chat, kind, page));
  lists.set(key, list);
  return list;
}

/** As the server sorts them: films are files too, voice notes are neither. */
const kindsIn = (message: ServerChatMessage): Set<MediaKind> =>
  new Set(
    filesIn(message).flatMap(({ type }): MediaKind[] =>
      type === 'image' ? ['images'] : type === 'video' ? ['videos', 'files'] : ['files'],
    ),
  );

/** A message has come to a chat. */
export function mediaArrived(chat: ChatId, message: ServerChatMessage): void {
  if (lists.size === 0 || !message.id) return;
  for (const kind of kindsIn(message))
    lists
      .get(`${kind} ${chatKey(chat)}`)
      ?.update((items) =>
        items.some(({ id }) => id === message.id) ? items : [message as MediaMessage, ...items],
      );
}

/** A message was taken back, with its files. */
export function mediaDeleted(messageId: string): void {
  for (const list of lists.values())
    if (list.store.getState().items.some(({ id }) => String(id) === messageId))
      list.update((items) => items.filter(({ id }) => String(id) !== messageId));
}

/** Something may have been missed. */
export function refreshMedia(): void {
  for (const list of lists.values()) void list.refresh();
}
