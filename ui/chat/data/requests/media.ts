import type { Id } from '../../../../bridge';
import type { ServerChatMessage } from '../records/server';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import { type Page, pageOf } from './forms';

export type MediaKind = 'images' | 'videos' | 'files';

/** A page of the messages with pictures, films or files, the newest first. */
const get =
  (kind: MediaKind, address: (id: Id) => string) =>
  (id: Id, page = 1): Promise<Page<ServerChatMessage>> =>
    chatClient.get(address(id), { query: { page }, read: pageOf(kind) });

/** What was sent in a chat, by the colleague or by the channel. The callers tell of what fails. */
export const mediaRequests = {
  getDMImages: get('images', CHAT_ENDPOINTS.GET_DM_IMAGES),
  getDMVideos: get('videos', CHAT_ENDPOINTS.GET_DM_VIDEOS),
  getDMFiles: get('files', CHAT_ENDPOINTS.GET_DM_FILES),
  getGroupImages: get('images', CHAT_ENDPOINTS.GET_GROUP_IMAGES),
  getGroupVideos: get('videos', CHAT_ENDPOINTS.GET_GROUP_VIDEOS),
  getGroupFiles: get('files', CHAT_ENDPOINTS.GET_GROUP_FILES),
};
