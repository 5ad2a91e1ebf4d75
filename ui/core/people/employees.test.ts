import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fire } from '../events';
import { toast } from '../toast';
import { getCompanyEmployees } from './employees';

const answer = vi.fn<() => Response>();
const colleagues = { success: true, data: [{ id: 3, name: 'Owen Treharne' }] };

beforeEach(() => {
  vi.stubGlobal('fetch', async () => answer());
  vi.spyOn(console, 'error').mockImplementation(() => {});
  answer.mockImplementation(() => Response.json(colleagues));
});
afterEach(() => {
  fire('workspace:changed');
  answer.mockReset();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

it('asks for the colleagues once, until somebody joins or leaves the company', async () => {
  expect(await getCompanyEmployees()).toEqual(colleagues);
  fire('pusher:new_activity', { activity: { data: { type: 'task_edited' } } });
  expect(await getCompanyEmployees({ silent: true })).toEqual(colleagues);
  expect(answer).toHaveBeenCalledTimes(1);
  fire('pusher:new_activity', { type: 'employee_joined_workspace' });
  await getCompanyEmployees();
  expect(answer).toHaveBeenCalledTimes(2);
});

it('shows a failure only to who did not ask in silence', async () => {
  const shown = vi.spyOn(toast, 'error');
  answer.mockImplementation(() => Response.json({ message: 'Not yours' }, { status: 403 }));
  await expect(getCompanyEmployees({ silent: true })).rejects.toThrow('Not yours');
  expect(shown).not.toHaveBeenCalled();
  await expect(getCompanyEmployees()).rejects.toThrow('Not yours');
  expect(shown).toHaveBeenCalledWith('Failed to load company employees');
});
