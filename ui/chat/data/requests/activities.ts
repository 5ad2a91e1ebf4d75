/*
 * Asks the server for the employee's activities, and marks or deletes them singly or in bulk. The
 * bulk methods share one sender, which cuts the ids into portions and passes each answer to a
 * callback; the callback gathers the outcome in a result object that belongs to that call alone.
 * An answer may leave out its lists, so the callbacks decide what a missing list means. If a
 * portion fails with anything but a 404, the whole call rejects and returns no partial result.
 */
import type { Id } from '../../../../bridge';
import { RequestError } from '../../../core/request';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import { type Page, wholePage } from './forms';

/** Something that concerns the employee, as the server tells it. */
export interface Activity {
  id: number;
  title: string;
  /** What was written, or the name of what it is about. */
  message?: string;
  /** Who caused it, if anybody did. */
  actor?: { id: number; name: string; profile_image?: string | null } | null;
  is_read: boolean;
  created_at: string;
  /** What it leads to. */
  data: ActivityTarget;
}

export interface ActivityTarget {
  /** "message_mention", "task_assigned", "meeting_reminder" … */
  type: string;
  message_id?: Id;
  thread_id?: Id;
  /** For a reply, `message_id` is the message that it answers. */
  reply_id?: Id;
  group_id?: Id | null;
  reactor_id?: Id;
  mentioner_id?: Id;
  replier_id?: Id;
  task_id?: Id;
  event_id?: Id;
  meeting_id?: Id;
  announcement_id?: Id;
}

interface UnreadActivityCount {
  data?: { unread_count?: number; workspaces?: WorkspaceUnread[] };
}

export interface WorkspaceUnread {
  workspace_id: number;
  unread_count: number;
}

/**
 * The fields are unknown because nothing has checked them yet: lists go through `listOr` and
 * counts through `Number` before use.
 */
interface BulkAnswer {
  data?: {
    ids?: unknown;
    deleted_ids?: unknown;
    not_found_ids?: unknown;
    updated_count?: unknown;
    deleted_count?: unknown;
  };
}

const BULK_SIZE = 100;

/**
 * Sends the ids in portions, one after the other, and hands on each answer: null where the server knew none of them.
 * What was sent before a failure stays done.
 */
async function sendInBulk(
  url: string,
  ids: readonly number[],
  notice: string | undefined,
  take: (portion: number[], answer: BulkAnswer['data'] | null) => void,
): Promise<void> {
  // With 250 ids the portions start at 0, 100 and 200, and the last holds 50. With no ids nothing
  // is sent, and the caller gets its empty result.
  for (let start = 0; start < ids.length; start += BULK_SIZE) {
    const portion = ids.slice(start, start + BULK_SIZE);
    try {
      const options = { notice, _silentStatuses: [404] };
      const { data } = await chatClient.post<BulkAnswer>(url, { ids: portion }, options);
      // An answer without data becomes an empty object, since null is kept for the 404 below and
      // the callbacks treat the two differently.
      take(portion, data ?? {});
    } catch (error) {
      // Any other failure ends the loop, so the portions after it are not sent.
      if (!(error instanceof RequestError) || error.status !== 404) throw error;
      take(portion, null);
    }
  }
}

/**
 * Checks only that the value is a list, not what is in it.
 */
const listOr = (value: unknown, otherwise: number[]): number[] => (Array.isArray(value) ? value : otherwise);

export const activityRequests = {
  // The caller's query is spread last, so its `per_page` wins over the 13.
  getActivities: (query: { page?: number; per_page?: number } = {}): Promise<Page<Activity>> =>
    chatClient.get(CHAT_ENDPOINTS.GET_ACTIVITIES, {
      query: { per_page: 13, ...query },
      notice: 'Failed to load activities',
      read: wholePage<Activity>,
    }),

  getUnreadActivityCount: () =>
    chatClient.get<UnreadActivityCount>(CHAT_ENDPOINTS.GET_UNREAD_ACTIVITY_COUNT, {
      notice: 'Failed to get notification count',
    }),

  markActivityAsRead: (id: number): Promise<unknown> =>
    chatClient.post(CHAT_ENDPOINTS.MARK_ACTIVITY_READ(id), undefined, {
      notice: 'Failed to mark activity as read',
    }),

  markAllActivitiesAsRead: (): Promise<unknown> =>
    chatClient.post(CHAT_ENDPOINTS.MARK_ALL_ACTIVITIES_READ, undefined, {
      notice: 'Failed to mark all activities as read',
    }),

  /** A change that nobody has asked for fails quietly. */
  async setActivitiesReadState(ids: readonly number[], state: 'read' | 'unread', isAsked = true) {
    const result = { ids: [] as number[], notFoundIds: [] as number[], updatedCount: 0 };
    const url =
      state === 'read' ? CHAT_ENDPOINTS.BULK_READ_ACTIVITIES : CHAT_ENDPOINTS.BULK_UNREAD_ACTIVITIES;
    const notice = isAsked ? `Failed to mark activities as ${state}` : undefined;
    await sendInBulk(url, ids, notice, (portion, answer) => {
      // An answer that names no ids counts as success for the whole portion, while a 404 adds none
      // here and puts the portion among those not found.
      result.ids.push(...(answer ? listOr(answer.ids, portion) : []));
      result.notFoundIds.push(...(answer ? listOr(answer.not_found_ids, []) : portion));
      // A count may come as text: "2" adds 2, and a missing one gives NaN, which adds 0.
      result.updatedCount += Number(answer?.updated_count) || 0;
    });
    return result;
  },

  async bulkDeleteActivities(ids: readonly number[]) {
    const result = { removedIds: [] as number[], deletedCount: 0 };
    const url = CHAT_ENDPOINTS.BULK_DELETE_ACTIVITIES;
    await sendInBulk(url, ids, 'Failed to delete activities', (portion, answer) => {
      // An activity that is already gone is as good as removed. After a 404 `answer` is null, so
      // the first list falls back to the whole portion and the second to nothing.
      result.removedIds.push(...listOr(answer?.deleted_ids, portion), ...listOr(answer?.not_found_ids, []));
      result.deletedCount += Number(answer?.deleted_count) || 0;
    });
    return result;
  },

  deleteActivity: (id: number): Promise<unknown> =>
    chatClient.delete(CHAT_ENDPOINTS.DELETE_ACTIVITY(id), undefined, {
      notice: 'Failed to delete activity',
    }),
};
