/*
 * Gives the chats their HTTP client and the addresses for search and activities, which share one
 * configured base. Those for a single activity are functions of its number:
 * `MARK_ACTIVITY_READ(7)` ends in `/activities/7/read`.
 */
import { appConfig } from '../../core/config';
import { createApiClient } from '../../core/request';

/** Carries every request of the chats, whose addresses stand in `CHAT_ENDPOINTS`. */
export const chatClient = createApiClient('ChatService');

const CHAT = appConfig.api.chatBaseUrl;

export const CHAT_ENDPOINTS = {
  SEARCH_ALL_MESSAGES: `${CHAT}/search`,
  GET_ACTIVITIES: `${CHAT}/activities`,
  GET_UNREAD_ACTIVITY_COUNT: `${CHAT}/activities/unread-count`,
  MARK_ACTIVITY_READ: (id: number) => `${CHAT}/activities/${id}/read`,
  MARK_ALL_ACTIVITIES_READ: `${CHAT}/activities/mark-all-read`,
  BULK_READ_ACTIVITIES: `${CHAT}/activities/bulk-read`,
  BULK_UNREAD_ACTIVITIES: `${CHAT}/activities/bulk-unread`,
  BULK_DELETE_ACTIVITIES: `${CHAT}/activities/bulk-delete`,
  DELETE_ACTIVITY: (id: number) => `${CHAT}/activities/${id}`,
} as const;
