import type { Id } from '../../../../bridge';
import type { ServerChatMessage } from '../records/server';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import type { Answer } from './messages';

export type MediaKind = 'images' | 'videos' | 'files';

/** A page of the messages with pictures, films or files, the newest first. */
export type MediaPage<Kind extends MediaKind> = Answer<{
  [K in Kind]?: { data?: ServerChatMessage[]; current_page?: number; last_page?: number };
}>;

const get = <Kind extends MediaKind>(url: string, page: number): Promise<MediaPage<Kind>> =>
  chatClient.get(url, { query: { page } });

/** What was sent in a chat, by the colleague or by the channel. The callers tell of what fails. */
export const mediaRequests = {
  getDMImages: (partner: Id, page = 1) => get<'images'>(CHAT_ENDPOINTS.GET_DM_IMAGES(partner), page),
  getDMVideos: (partner: Id, page = 1) => get<'videos'>(CHAT_ENDPOINTS.GET_DM_VIDEOS(partner), page),
  getDMFiles: (partner: Id, page = 1) => get<'files'>(CHAT_ENDPOINTS.GET_DM_FILES(partner), page),
  getGroupImages: (group: Id, page = 1) => get<'images'>(CHAT_ENDPOINTS.GET_GROUP_IMAGES(group), page),
  getGroupVideos: (group: Id, page = 1) => get<'videos'>(CHAT_ENDPOINTS.GET_GROUP_VIDEOS(group), page),
  getGroupFiles: (group: Id, page = 1) => get<'files'>(CHAT_ENDPOINTS.GET_GROUP_FILES(group), page),
};
