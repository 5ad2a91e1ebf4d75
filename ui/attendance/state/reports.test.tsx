/*
 * Renders the report hooks inside a session and checks what they give back as the server's answers
 * change. Views of the same report share one request, and an invalidation reaches those that are
 * open without their asking. A failed reload must cost a view nothing that it already shows.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { fire } from '../../core/events';
import { AuthContext } from '../../core/session/context';
import { Refused, serve } from '../../core/session/fixtures';
import type { AuthContextValue } from '../../core/session/types';
import { toast } from '../../core/toast';
import { invalidateReports, useAnnouncements, useAttendanceOverview, useTopPerformer } from './reports';

const wrapper = ({ children }: { children: ReactNode }) => (
  <AuthContext value={{ token: '7|abc' } as AuthContextValue}>{children}</AuthContext>
);
/**
 * Hands out the live `result`: `current` is replaced at each render, so it has to be read anew and
 * not kept.
 */
const open = <View,>(useView: () => View) => renderHook(useView, { wrapper }).result;

beforeEach(() => {
  fire('workspace:changed');
  vi.spyOn(toast, 'error').mockImplementation(() => {});
});

it('requests a report once for all views, and again when the day has changed', async () => {
  const overview = (present_percentage: number) => ({
    '/attendance-overview': { success: true, data: { present_percentage } },
  });
  const sent = serve(overview(80));
  // Both views open before the answer is there, so the second one has to join the request of the
  // first.
  const views = [open(useAttendanceOverview), open(useAttendanceOverview)];
  await waitFor(() => expect(views[1]?.current.value).toEqual({ present_percentage: 80 }));
  expect(sent).toHaveLength(1);
  // The new answers must be in place before the invalidation, which makes the open views load
  // again at once.
  serve(overview(90));
  invalidateReports();
  for (const view of views) await waitFor(() => expect(view.current.value?.present_percentage).toBe(90));
});

it('keeps what it shows when a load is refused or fails', async () => {
  serve({ '/top-performers': { status: true, data: {} } });
  const view = open(useTopPerformer);
  await waitFor(() => expect(view.current.value).toBeDefined());
  for (const refusal of [{ status: false }, new Refused(500, { status: false })]) {
    serve({ '/top-performers': refusal });
    await act(() => view.current.reload());
  }
  // The value from before both refusals is still there, and `error` stays null because there is
  // something to show.
  expect(view.current).toMatchObject({ value: {}, error: null });
});

it('puts the announcements in order', async () => {
  // The server lists id 1 of 3 March before id 2 of 5 March; newest first makes it 2, 1.
  const written = (id: number, day: number) => ({ id, created_at: `2026-03-0${day} 09:00:00` });
  serve({ '/announcements': { status: true, data: { data: [written(1, 3), written(2, 5)] } } });
  const view = open(useAnnouncements);
  await waitFor(() => expect(view.current.value?.map(({ id }) => id)).toEqual([2, 1]));
});
