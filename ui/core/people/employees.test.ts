/*
 * Checks how colleagues are fetched, kept and read from answers of several forms, and how people
 * with names that look alike are told apart. Each `fetch` calls `answer`, so a test changes what
 * the server says by giving that mock another implementation. The answer is shared between
 * callers, which is why the number of calls matters and why the clean-up also fires an event.
 */
import { renderHook, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fire } from '../events';
import { toast } from '../toast';
import { getCompanyEmployees, useNamesakeHint } from './employees';

const answer = vi.fn<() => Response>();
const OWEN = { id: 3, name: 'Owen Treharne' };
const colleagues = { success: true, data: [OWEN] };

beforeEach(() => {
  vi.stubGlobal('fetch', async () => answer());
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // A function makes a new response for each call, since the body of a response can be read only
  // once.
  answer.mockImplementation(() => Response.json(colleagues));
});
afterEach(() => {
  fire('workspace:changed');
  answer.mockReset();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

it('asks for the colleagues once, until somebody joins or leaves the company', async () => {
  expect(await getCompanyEmployees()).toEqual([OWEN]);
  // Here the type lies in `activity.data`, further down directly on the event: the listener reads
  // both forms. This one is no change of membership, so the kept answer stays.
  fire('pusher:new_activity', { activity: { data: { type: 'task_edited' } } });
  expect(await getCompanyEmployees({ silent: true })).toEqual([OWEN]);
  expect(answer).toHaveBeenCalledTimes(1);
  fire('pusher:new_activity', { type: 'employee_joined_workspace' });
  await getCompanyEmployees();
  expect(answer).toHaveBeenCalledTimes(2);
});

it('shows a failure only to who did not ask in silence', async () => {
  const shown = vi.spyOn(toast, 'error');
  answer.mockImplementation(() => Response.json({ message: 'Not yours' }, { status: 403 }));
  // Silence concerns only the notice: the promise is rejected all the same, and the caller has to
  // handle it.
  await expect(getCompanyEmployees({ silent: true })).rejects.toThrow('Not yours');
  expect(shown).not.toHaveBeenCalled();
  // A failure is not kept as an answer, so this call asks again and can show its notice.
  await expect(getCompanyEmployees()).rejects.toThrow('Not yours');
  expect(shown).toHaveBeenCalledWith('Failed to load company employees');
});

it.each([
  ['a plain list', [OWEN]],
  ['first and last names', { data: [{ id: 3, first_name: 'Owen', last_name: 'Treharne' }] }],
  ['ids by another name, as text', { data: [{ employee_id: '3', name: 'Owen Treharne' }] }],
  ['somebody without a name', { data: [OWEN, { id: 4 }] }],
])('knows the colleagues by %s', async (_, body) => {
  answer.mockImplementation(() => Response.json(body));
  expect(await getCompanyEmployees()).toEqual([OWEN]);
});

it.each(['profile_image', 'profile_image_url', 'avatar'])('finds their pictures as %s', async (name) => {
  answer.mockImplementation(() => Response.json([{ ...OWEN, [name]: 'faces/3.png' }]));
  // Only part of the object is compared, because the field under its first name stays beside
  // `profile_image`.
  expect(await getCompanyEmployees()).toEqual([expect.objectContaining({ profile_image: 'faces/3.png' })]);
});

it('does not take an answer that it does not know for an empty company', async () => {
  answer.mockImplementation(() => Response.json({ people: [OWEN] }));
  // Read as an empty list, such an answer would be kept as a company without people.
  await expect(getCompanyEmployees()).rejects.toMatchObject({ name: 'UnexpectedForm' });
});

// Each name must come down to the same text as that of the colleague with id 3. In the last but
// one the Cyrillic letter is exchanged for the Latin "e", and in the last "0" becomes "o".
it.each([
  'Owen\u200bTreharne',
  '\u202eenraherT newO',
  'Owen Treharne\u3164',
  'Owen\u034f Treharne',
  'ＯＷＥＮ  Treharne',
  'Ow\u0435n Treharne',
  '0wen Tr\u00e9harne',
])('tells a colleague apart who is called %j', async (name) => {
  // A hint needs two people of one name in the answer, and it is the address of the one whose id
  // was asked for, here 4.
  answer.mockImplementation(() => Response.json([OWEN, { id: 4, name, email: 'other@tarnfield.test' }]));
  const { result } = renderHook(() => useNamesakeHint(4, name));
  await waitFor(() => expect(result.current).toBe('other@tarnfield.test'));
});
