import { createStore } from 'zustand/vanilla';
import { type Activity, type ActivityTarget, activityRequests, type WorkspaceUnread } from '../../chat';
import { coalesce } from '../../core/data/coalesce';
import { liveList, type Update } from '../../core/data/live-list';
import { lookAgain } from '../../core/window/in-sight';

const PAGE_SIZE = 13;

const isEntry = (activity: object): activity is Activity =>
  ['id', 'title', 'data'].every((field) => field in activity);

/** Every entry has a title, also where the server gives none. */
const withTitle = ({ title, message, data, ...activity }: Activity): Activity => ({
  ...activity,
  title: title || message || 'There is news for you',
  message: title && message,
  data: { ...data, type: data?.type ?? '' },
});

/** What the entry tells of, as the screens name it that show it. */
function subjectOf(target: ActivityTarget): string | undefined {
  const { reply_id, thread_id, message_id, group_id, task_id, announcement_id } = target;
  const event_id = target.event_id ?? target.meeting_id;
  if (reply_id) return `reply_${reply_id}`;
  // The message above a thread does not show what was written below it.
  if (message_id) return thread_id ? undefined : `message_${message_id}`;
  if (announcement_id) return `announcement_${announcement_id}`;
  if (task_id) return `task_${task_id}`;
  if (event_id) return `event_${event_id}`;
  return group_id ? `group_${group_id}` : undefined;
}

/** What happened that concerns one employee in one workspace, and how much is unread in each of theirs. */
export class ActivityFeed {
  readonly list = liveList<Activity>(PAGE_SIZE, async (page, per_page) => {
    const { items, hasMore } = await activityRequests.getActivities({ page, per_page });
    return { items: items.map(withTitle), hasMore };
  });
  /** Counts by the workspace's id. */
  readonly unread = createStore<Record<number, number>>(() => ({}));
  readonly #workspace: number;
  /** Marked as unread by the employee, who may have seen what they tell of. */
  readonly #keptUnread = new Set<number>();
  /** Tells apart the counts that do not know of what was counted here since. */
  #changes = 0;

  constructor(workspace: number) {
    this.#workspace = workspace;
  }

  readonly refresh = async (): Promise<void> => {
    await Promise.all([this.list.refresh(), this.#refreshUnread()]);
    lookAgain();
  };

  /** One event may arrive by several channels, and some only tell that something has changed. */
  receive(activity: object): void {
    if (!isEntry(activity)) return void this.refresh();
    if (this.#loaded.some(({ id }) => id === activity.id)) return;
    this.list.update((activities) => [withTitle(activity), ...activities]);
    if (!activity.is_read) this.#count(1);
    lookAgain();
  }

  /** The employee has seen these elsewhere, and need not be told of them any longer. */
  async noteSeen(subjects: readonly string[]): Promise<void> {
    const ids = this.#loaded
      .filter(({ id, data }) => subjects.includes(subjectOf(data) ?? '') && !this.#keptUnread.has(id))
      .map(({ id }) => id);
    await this.#mark(ids, true, false);
  }

  /** A count that differs from what stands here tells that something was read, or deleted, on another device. */
  receiveCount({ workspace_id, unread_count }: WorkspaceUnread): void {
    if (workspace_id !== this.#workspace) this.unread.setState({ [workspace_id]: unread_count });
    else if (unread_count !== this.unread.getState()[workspace_id]) void this.refresh();
  }

  /** A single one is sent as many are, too: there it is no failure that the server has it no more. */
  async setRead(ids: readonly number[], isRead: boolean): Promise<void> {
    for (const id of ids) this.#keptUnread[isRead ? 'delete' : 'add'](id);
    await this.#mark(ids, isRead);
  }

  async #mark(ids: readonly number[], isRead: boolean, isAsked = true): Promise<void> {
    const changed = this.#loaded
      .filter(({ id, is_read }) => ids.includes(id) && is_read !== isRead)
      .map(({ id }) => id);
    if (changed.length === 0) return;
    const send = () => activityRequests.setActivitiesReadState(changed, isRead ? 'read' : 'unread', isAsked);
    await this.#change(isRead ? -changed.length : changed.length, mark(isRead, changed), send);
  }

  /** Also those that are not loaded. */
  async markAllRead(): Promise<void> {
    const { [this.#workspace]: count = 0 } = this.unread.getState();
    await this.#change(-count, mark(true), () => activityRequests.markAllActivitiesAsRead(), 'all');
  }

  async remove(ids: readonly number[]): Promise<void> {
    const going = this.#loaded.filter(({ id }) => ids.includes(id));
    if (going.length === 0) return;
    const gone = going.map(({ id }) => id);
    await this.#change(
      -going.filter(({ is_read }) => !is_read).length,
      (activities) => activities.filter(({ id }) => !gone.includes(id)),
      () => activityRequests.bulkDeleteActivities(gone),
    );
  }

  get #loaded(): readonly Activity[] {
    return this.list.store.getState().items;
  }

  async #change(
    count: number,
    change: Update<Activity>,
    send: () => Promise<unknown>,
    about?: 'all',
  ): Promise<void> {
    this.#count(count);
    if (!(await this.list.change(change, send, about))) this.#count(-count);
  }

  #count(change: number): void {
    this.#changes++;
    const { [this.#workspace]: count = 0 } = this.unread.getState();
    this.unread.setState({ [this.#workspace]: Math.max(0, count + change) });
  }

  readonly #refreshUnread = coalesce(async () => {
    await this.list.settled();
    const changes = this.#changes;
    // The counts stay as they are when this fails, and the employee is told.
    const { data } = await activityRequests.getUnreadActivityCount();
    if (changes !== this.#changes) return void this.#refreshUnread();
    const counts = data?.workspaces?.map((one) => [one.workspace_id, one.unread_count]) ?? [];
    this.unread.setState({ ...Object.fromEntries(counts), [this.#workspace]: data?.unread_count ?? 0 });
  });
}

const mark =
  (is_read: boolean, ids?: readonly number[]): Update<Activity> =>
  (activities) =>
    activities.map((activity) =>
      activity.is_read === is_read || (ids && !ids.includes(activity.id))
        ? activity
        : { ...activity, is_read },
    );
