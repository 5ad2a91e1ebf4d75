/*
 * Runs useProjectNews for project 41 as employee 101, fires project events and looks at the toasts
 * and the navigation that follow. The hook is mounted before each test and unmounted after it,
 * while the hook's record of who was already told belongs to its module and outlives a single
 * test.
 */
import { cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { serve } from '../../core/session/fixtures';
import { toast } from '../../core/toast';
import { setRouter } from '../../core/window/navigation';
import { useProjectNews } from './use-project-news';

vi.mock('../../core/session', async (load) => ({
  ...(await load<object>()),
  getSessionEmployee: () => ({ id: 101 }),
}));

const navigate = vi.fn();
const told = vi.spyOn(toast, 'info').mockImplementation(() => {});

beforeEach(() => {
  serve({});
  setRouter({ navigate });
  renderHook(() => useProjectNews(41));
});
afterEach(() => {
  cleanup();
  vi.clearAllMocks();
  vi.unstubAllGlobals();
});

test('anyone who was removed from the open project hears of it once', () => {
  const project = { id: 41, title: 'Gauge' };
  // Neither event counts: the first removes somebody else, the second is about another project.
  fire('pusher:project_event', { event: 'project.members_changed', project, removed_employee_ids: [103] });
  fire('pusher:project_event', { event: 'project.member_removed', project_id: 42 });
  expect(told).not.toHaveBeenCalled();
  // The id comes as text and still matches 101. The notice after it is a repeat, so its own
  // message isn't shown.
  fire('pusher:project_event', { event: 'project.members_changed', project, removed_employee_ids: ['101'] });
  fire('pusher:project_event', {
    event: 'project.member_removed',
    project_id: 41,
    message: 'Owen removed you.',
  });
  expect(told.mock.calls).toEqual([['Removed from project', "You're no longer a member of Gauge."]]);
  expect(navigate).not.toHaveBeenCalled();
});

test('a project that is deleted while it is open is left', () => {
  fire('pusher:project_event', { event: 'project.deleted', project: { id: 41 }, project_title: 'Gauge' });
  expect(told).toHaveBeenCalledWith('Project deleted', 'Gauge was deleted.');
  expect(navigate.mock.calls[0]?.[0]).toBe('/tasks');
});
