/*
 * Runs the loaders of the reports against canned server answers and checks three things: what a
 * view shows, what a new view finds in the cache, and how many requests went out. A view begins
 * with a copy of the cached reports and merges in whatever its loaders hand to `show`. The cache
 * is shared by all tests here, so a workspace change before each one makes the reports be asked
 * for anew.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { fire } from '../../core/events';
import { type Answers, Refused, type SentRequest, serve } from '../../core/session/fixtures';
import { toast } from '../../core/toast';
import { cachedReports, type Reports, reportLoaders } from './reports';

/** One view of the reports, as a screen holds it. */
function openView() {
  const view = { shown: cachedReports() };
  // Merges into what is shown at that moment, so that a load that ends late doesn't undo the
  // fields that another has set meanwhile.
  const show = (change: (shown: Reports) => Partial<Reports>) => {
    view.shown = { ...view.shown, ...change(view.shown) };
  };
  // `Object.assign` gives back `view` itself, so the `shown` that `show` replaces is the one that
  // the tests read.
  return Object.assign(view, reportLoaders('7|abc', show));
}

let sent: SentRequest[];
/**
 * Each call starts a new list of requests: a count covers only what was sent since the last
 * `answer`.
 */
const answer = (answers: Answers) => {
  sent = serve(answers);
};
const overview = (present_percentage: number) => ({ success: true, data: { present_percentage } });

beforeEach(() => {
  fire('workspace:changed');
  vi.spyOn(toast, 'error').mockImplementation(() => {});
});

it('asks once for all views, and again when it must', async () => {
  answer({ '/attendance-overview': overview(80) });
  const first = openView();
  await first.fetchAttendanceOverview();
  const second = openView();
  await second.fetchAttendanceOverview();
  expect([second.shown.attendanceOverview, sent.length]).toEqual([{ present_percentage: 80 }, 1]);

  answer({ '/attendance-overview': overview(90) });
  await second.fetchAttendanceOverview(true);
  expect(second.shown.attendanceOverview).toEqual({ present_percentage: 90 });
  // A view holds its own copy, so the forced load of the second one leaves the first at 80.
  expect(first.shown.attendanceOverview).toEqual({ present_percentage: 80 });

  fire('workspace:changed');
  await first.fetchAttendanceOverview();
  // The two are the forced load and the one after the workspace change; the very first request is
  // in the former list.
  expect(sent).toHaveLength(2);
});

it('keeps what it shows when a load is refused or fails', async () => {
  answer({ '/top-performers': { status: true, data: {} } });
  const view = openView();
  await view.fetchTopPerformer();
  for (const refusal of [{ status: false }, new Refused(500, { status: false }), undefined]) {
    answer({ '/top-performers': refusal });
    await view.fetchTopPerformer(true);
  }
  expect(view.shown.topPerformer).toEqual({ status: true, data: {} });
});

it('believes the later question, not the later answer', async () => {
  const answers: ((body: unknown) => void)[] = [];
  answer({ '/attendance-overview': () => new Promise((resolve) => answers.push(resolve)) });
  const view = openView();
  const loads = [view.fetchAttendanceOverview(true), view.fetchAttendanceOverview(true)];
  // Both requests must have arrived first: `answers[1]?.()` on an empty list would do nothing, and
  // the load would never end.
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[1]?.(overview(90));
  await loads[1];
  answers[0]?.(overview(80));
  await loads[0];
  expect(view.shown.attendanceOverview).toEqual({ present_percentage: 90 });
  expect(openView().shown.attendanceOverview).toEqual({ present_percentage: 90 });
});

it('keeps the later of two answers about the announcements', async () => {
  const answers: ((body: unknown) => void)[] = [];
  answer({ '/announcements': () => new Promise((resolve) => answers.push(resolve)) });
  const view = openView();
  const loads = [view.fetchAnnouncements(1, 5, true), view.fetchAnnouncements(1, 5, true)];
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  // The second question is answered first, with id 9, then the first one with id 8. The 9 must
  // stay, in the view and in the cache.
  for (const [question, id] of [
    [1, 9],
    [0, 8],
  ] as const) {
    answers[question]?.({ status: true, data: { data: [{ id }], current_page: 1, last_page: 1 } });
    await loads[question];
  }
  expect([view.shown.announcements, openView().shown.announcements]).toEqual([[{ id: 9 }], [{ id: 9 }]]);
});

it('puts the announcements of all pages in one order, each once', async () => {
  const page = (current_page: number, ...entries: [id: number, day: number][]) => ({
    status: true,
    data: {
      data: entries.map(([id, day]) => ({
        id,
        title: `on page ${current_page}`,
        created_at: `2026-03-0${day} 09:00:00`,
      })),
      current_page,
      last_page: 2,
    },
  });
  const view = openView();
  answer({ '/announcements': page(1, [1, 3], [2, 5]) });
  expect(await view.fetchAnnouncements()).toEqual({ hasMore: true, currentPage: 1, lastPage: 2 });
  answer({ '/announcements': page(2, [1, 3], [3, 4]) });
  expect(await view.fetchAnnouncements(2)).toEqual({ hasMore: false, currentPage: 2, lastPage: 2 });
  // Days 5, 4 and 3 give the order 2, 3, 1. Announcement 1 came on both pages and keeps the title
  // from page 1.
  expect(view.shown.announcements?.map(({ id, title }) => [id, title])).toEqual([
    [2, 'on page 1'],
    [3, 'on page 2'],
    [1, 'on page 1'],
  ]);
  // A new view gets the result of page 1 without a request: the one counted below is that for page
  // 2.
  expect(await openView().fetchAnnouncements()).toEqual({ hasMore: true, currentPage: 1, lastPage: 2 });
  expect(sent).toHaveLength(1);
});
