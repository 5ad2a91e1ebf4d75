import { normalizeServerTimestamp } from '../../core/time';
import { inThisWorkspace } from '../../core/workspace';
import { type AttendanceState, attendanceCache, updateAttendance } from './cache';
import { attendanceApi } from './client';
import { questionsAbout } from './questions';
import type { Announcement, AnnouncementPage, DataAnswer, PageInfo } from './records';

const CACHED = ['attendanceOverview', 'topPerformer', 'productivityStatus'] as const;

type Cached = (typeof CACHED)[number];

/** The report values that one view shows. They change through its own questions only. */
export interface Reports extends Pick<AttendanceState, Cached> {
  /** All pages loaded so far, newest first. */
  announcements: Announcement[] | null;
}

export const cachedReports = (): Reports => ({
  ...(Object.fromEntries(CACHED.map((report) => [report, attendanceCache[report]])) as Omit<
    Reports,
    'announcements'
  >),
  announcements: attendanceCache.announcements?.data.data ?? null,
});

type Show = (change: (shown: Reports) => Partial<Reports>) => void;

/** Nothing where the server did not accept the question. */
const dataOf = <D>({ success, data }: DataAnswer<D>) => (success ? data : undefined);
const wholeOf = <A extends { status?: unknown }>(answer: A) => (answer.status ? answer : undefined);

const writtenAt = ({ created_at, time_ago }: Announcement) =>
  Date.parse(normalizeServerTimestamp(created_at || time_ago)) || 0;

const newestFirst = (entries: Announcement[]) => [...entries].sort((a, b) => writtenAt(b) - writtenAt(a));

const firstPage = () => newestFirst(attendanceCache.announcements?.data.data ?? []);

function merge(shown: Announcement[] | null, more: Announcement[]): Announcement[] {
  const byId = new Map<number, Announcement>();
  for (const entry of [...(shown ?? []), ...more]) if (!byId.has(entry.id)) byId.set(entry.id, entry);
  return newestFirst([...byId.values()]);
}

const pageInfo = ({ data: { current_page, last_page } }: AnnouncementPage): PageInfo => ({
  hasMore: current_page < last_page,
  currentPage: current_page,
  lastPage: last_page,
});

/** The operations by which one view loads its reports. None of them fails: what is shown stays where loading does. */
export function reportLoaders(token: string | null, show: Show) {
  async function load<K extends Cached>(
    report: K,
    ask: (token: string) => Promise<Reports[K] | undefined>,
    { force, ofPeriod = false }: { force: boolean; ofPeriod?: boolean },
  ): Promise<void> {
    if (!token) return;
    const cached = attendanceCache[report];
    if (cached && !force && !ofPeriod) {
      show(() => ({ [report]: cached }));
      return;
    }
    const isNewest = questionsAbout(report).ask();
    try {
      const answer = await inThisWorkspace(ask(token));
      if (answer === undefined) return;
      if (!ofPeriod && isNewest()) updateAttendance({ [report]: answer });
      show(() => ({ [report]: ofPeriod ? answer : attendanceCache[report] }));
    } catch (error) {
      const tag = report === 'productivityStatus' ? 'PRODUCTIVITY' : 'ATTENDANCE';
      console.error(`[${tag}] ${report} could not be loaded:`, (error as Error).message);
    }
  }

  return {
    fetchAttendanceOverview: (force = false) =>
      load('attendanceOverview', async (t) => dataOf(await attendanceApi.getAttendanceOverview(t)), {
        force,
      }),

    fetchTopPerformer: (force = false) =>
      load('topPerformer', async (t) => wholeOf(await attendanceApi.getTopPerformers(t)), { force }),

    fetchProductivityStatus: (force = false) =>
      load('productivityStatus', async (t) => dataOf(await attendanceApi.getProductivityStatus(t)), {
        force,
      }),

    /** Adds a later page to those shown; the first one starts the list anew. */
    async fetchAnnouncements(page = 1, perPage = 5, force = false): Promise<PageInfo | undefined> {
      if (!token) return undefined;
      const cached = attendanceCache.announcements;
      if (page === 1 && !force && cached) {
        show(() => ({ announcements: firstPage() }));
        return pageInfo(cached);
      }
      const isNewest = questionsAbout(`announcements ${page}`).ask();
      try {
        const answer = wholeOf(await inThisWorkspace(attendanceApi.getAnnouncements(token, page, perPage)));
        if (!answer) return undefined;
        if (page === 1) {
          if (isNewest()) updateAttendance({ announcements: answer });
          show(() => ({ announcements: firstPage() }));
        } else {
          show(({ announcements }) => ({ announcements: merge(announcements, answer.data.data) }));
        }
        return pageInfo(answer);
      } catch (error) {
        console.error('[ANNOUNCEMENTS] They could not be loaded:', (error as Error).message);
        return undefined;
      }
    },
  };
}
