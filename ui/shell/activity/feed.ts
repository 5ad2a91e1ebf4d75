import { type Activity, chatService, type WorkspaceUnread } from '../../chat';
import { PagedList } from '../../core/paged-list';

const PAGE_SIZE = 13;

const isEntry = (activity: object): activity is Activity =>
  ['id', 'title', 'data'].every((field) => field in activity);

type Unread = ReadonlyMap<number, number>;

const mark = (ids: ReadonlySet<number>, is_read: boolean) => (activities: readonly Activity[]) =>
  activities.map((activity) => (ids.has(activity.id) ? { ...activity, is_read } : activity));

/** What happened that concerns one employee in one workspace, and how much is unread in each of theirs. */
export class ActivityFeed {
  readonly list = new PagedList<Activity>({
    size: PAGE_SIZE,
    async ask(page, per_page) {
      const { data } = await chatService.getActivities({ page, per_page });
      return { items: data?.data ?? [], hasMore: (data?.current_page ?? 1) < (data?.last_page ?? 1) };
    },
  });
  readonly #workspace: number;
  readonly #listeners = new Set<() => void>();
  #unread: Unread = new Map();

  constructor(workspace: number) {
    this.#workspace = workspace;
  }

  /** Counts by the workspace's id. */
  readonly getUnread = (): Unread => this.#unread;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => {
      this.#listeners.delete(listener);
    };
  };

  async refresh(): Promise<void> {
    await this.list.refresh();
    // Not together with the list: its new entries would have the count asked for twice.
    await this.#refreshUnread();
  }

  /** One event may arrive by several channels, and some only tell that something has changed. */
  receive(activity: object): void {
    if (!isEntry(activity)) return void this.refresh();
    if (this.list.getState().items.some(({ id }) => id === activity.id)) return;
    this.list.add(activity);
    if (!activity.is_read) this.#count(1);
  }

  /** A count that differs from what stands here tells that something was read, or deleted, on another device. */
  receiveCount({ workspace_id, unread_count }: WorkspaceUnread): void {
    if (workspace_id !== this.#workspace) this.#setUnread([[workspace_id, unread_count]]);
    else if (unread_count !== this.#unread.get(workspace_id)) void this.refresh();
  }

  /** A single one is sent as many are, too: there it is no failure that the server has it no more. */
  async setRead(ids: readonly number[], isRead: boolean): Promise<void> {
    const changing = this.#chosen(ids).filter(({ is_read }) => is_read !== isRead);
    const changed = changing.map(({ id }) => id);
    if (changed.length === 0) return;
    const request = chatService.setActivitiesReadState(changed, isRead ? 'read' : 'unread');
    await this.#markWhile(request, changed, isRead, isRead ? -changed.length : changed.length);
  }

  /** Also those that are not loaded. */
  async markAllRead(): Promise<void> {
    const unread = this.list.getState().items.filter(({ is_read }) => !is_read);
    const request = chatService.markAllActivitiesAsRead();
    const count = this.#unread.get(this.#workspace) ?? 0;
    await this.#markWhile(
      request,
      unread.map(({ id }) => id),
      true,
      -count,
    );
  }

  async remove(ids: readonly number[]): Promise<void> {
    const going = this.#chosen(ids);
    if (going.length === 0) return;
    const gone = new Set(going.map(({ id }) => id));
    const request = chatService.bulkDeleteActivities([...gone]);
    const unread = going.filter(({ is_read }) => !is_read).length;
    this.#count(-unread);
    const isDone = await this.list.change(
      (activities) => activities.filter(({ id }) => !gone.has(id)),
      (activities) => [...activities, ...going].sort((one, other) => other.id - one.id),
      request,
    );
    if (!isDone) this.#count(unread);
  }

  #chosen(ids: readonly number[]): Activity[] {
    return this.list.getState().items.filter(({ id }) => ids.includes(id));
  }

  async #markWhile(
    request: Promise<unknown>,
    ids: readonly number[],
    isRead: boolean,
    change: number,
  ): Promise<void> {
    const changed = new Set(ids);
    this.#count(change);
    const isDone = await this.list.change(mark(changed, isRead), mark(changed, !isRead), request);
    if (!isDone) this.#count(-change);
  }

  async #refreshUnread(): Promise<void> {
    try {
      const { data } = await this.list.settled(chatService.getUnreadActivityCount);
      const counts = data?.workspaces?.map((one) => [one.workspace_id, one.unread_count] as const) ?? [];
      this.#setUnread([...counts, [this.#workspace, data?.unread_count ?? 0]]);
    } catch {
      // The counts stay as they were, and the employee was told.
    }
  }

  #count(change: number): void {
    const count = this.#unread.get(this.#workspace) ?? 0;
    this.#setUnread([[this.#workspace, Math.max(0, count + change)]]);
  }

  #setUnread(changes: Iterable<readonly [number, number]>): void {
    this.#unread = new Map([...this.#unread, ...changes]);
    for (const listener of this.#listeners) listener();
  }
}
