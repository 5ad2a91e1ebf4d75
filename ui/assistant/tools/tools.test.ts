/*
 * Tests the assistant's helpers for ids, requests, people, messages, times and statuses through
 * the real services, with only `fetch` replaced. A test sets `answer` to choose what the server
 * says and reads `sent` to see which requests went out. Both are reset before every test, together
 * with the sign-in and the two time zones that the expected times rest on.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { chatService } from '../../chat';
import { fire } from '../../core/events';
import { SESSION } from '../../core/storage/keys';
import { TIMEZONE_STORAGE_KEY } from '../../core/time';
import { taskService } from '../../tasks';
import { formatChatLines, normalizeAssistantChatMessages } from './messages';
import { resolvePeople } from './names';
import { asId, changing, forModel, reading } from './request';
import {
  computeShiftWindow,
  formatMinutes,
  formatToolTime,
  parseClockMinutes,
  parseDisplayDateTime,
  parseDurationMinutes,
  toShiftWallTime,
} from './times';
import { toTaskStatusKey } from './values';

/**
 * A function, because the body of a `Response` can be read only once and a test may send several
 * requests.
 */
let answer: () => Response;
const sent: string[] = [];

// The display zone and the shift's zone differ on purpose, so a time read on the wrong clocks
// fails a test.
beforeEach(() => {
  localStorage.setItem('authToken', '1|first');
  localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify('America/New_York'));
  localStorage.setItem(SESSION.profileData, JSON.stringify({ shifts: [{ time_zone: 'Europe/Oslo' }] }));
  sent.length = 0;
  answer = () => Response.json({ data: { contacts: [] } });
  vi.stubGlobal('fetch', async (address: string, { method }: RequestInit) => {
    sent.push(`${method} ${address.slice(address.indexOf('/employee'))}`);
    return answer();
  });
});
// Leaving the workspace makes the code drop what it keeps for it, so nothing passes into the next
// test.
afterEach(() => {
  fire('workspace:changed');
  localStorage.clear();
  vi.unstubAllGlobals();
});

// `asId` matches the whole text and doesn't trim, so even the space after "GF-118" is refused. The
// others would change the path made of them or hold no number.
test.each(['../chat/messages/delete/55?', '55/restore', '7?x=1', '..', '', 'undefined', 'GF-118 '])(
  '%j is no id',
  (id) => {
    expect(() => asId(id)).toThrow('There is no such id.');
  },
);

const read = () => reading(chatService.getContacts(forModel()));

// Two entries in `sent` show that no earlier answer was reused. The refusal has no `message`, so
// the field errors are joined with a space.
test('what is asked for again is asked anew, and a refusal is told in the words of the server', async () => {
  await read();
  await read();
  expect(sent).toHaveLength(2);
  answer = () => Response.json({ errors: { a: ['One.'], b: ['Two.'] } }, { status: 422 });
  await expect(read()).rejects.toThrow('One. Two.');
});

// The first request is on its way when the workspace changes. It still counts in `sent`, but its
// answer is refused.
test('what the company that was left answers late is nothing for the next one', async () => {
  const late = read();
  fire('workspace:changed');
  await expect(late).rejects.toThrow('The workspace changed');
  await read();
  expect(sent).toHaveLength(2);
});

const OWEN = { id: 3, name: 'Owen Treharne', email: 'owen@tarnfield.com' };
const OWEN_BELL = { id: 4, name: 'Owen Bell', email: 'o.bell@tarnfield.com' };
const ANA = { id: 5, name: 'Ana Owens' };

// A rejected `fetch` doesn't tell whether the server got the request. For a read that is harmless;
// a change may have been done, so the model hears that it is not known.
test('of a change whose answer is lost nobody says that it was not done', async () => {
  answer = () => {
    throw new TypeError('Failed to fetch');
  };
  await expect(read()).rejects.toThrow('Rivive cannot be reached.');
  await expect(changing(taskService.deleteTask(7))).rejects.toThrow('it is not known');
});

// The last argument, 5, is the user, so "Me" is Ana. "owen" fits several people and is left open,
// two words for Owen Bell give him once, and "tarnfield", found only in the mail domains, matches
// nobody. An empty name is passed over.
test.each<[string[], number[], string[], string[]]>([
  [['owen treharne', 'Me'], [3, 5], [], []],
  [['owen'], [], ['owen'], []],
  [['tre'], [3], [], []],
  [['bell', 'o.bell'], [4], [], []],
  [['tarnfield', ''], [], [], ['tarnfield']],
])('of %j those are meant: %j', (names, resolved, ambiguous, notFound) => {
  const people = resolvePeople(names, [OWEN, OWEN_BELL, ANA], 5);
  expect(people.resolved.map(({ id }) => id)).toEqual(resolved);
  expect(people.ambiguous.map(({ name }) => name)).toEqual(ambiguous);
  expect(people.notFound).toEqual(notFound);
});

test('messages come in their order, name people, and say who asked Rivive', async () => {
  answer = () => Response.json({ success: true, data: [OWEN] });
  const messages = await normalizeAssistantChatMessages([
    {
      id: 8,
      sender: { name: 'Owen' },
      message: '<p>@rivive&nbsp;help @3</p> if (a < 3) b > 4, <name> <a@b.test>',
      created_at: '2026-03-12 15:00:00',
    },
    {
      id: 7,
      sender_type: 'agent',
      type: 'image',
      file_url: '9/a.png',
      file_name: 'a.png',
      created_at: '2026-03-12 14:00:00',
    },
    { message: 'without an id' },
    {
      id: 9,
      message: 'Look at 2\u2060*3',
      type: 'attachment',
      attachments: [
        { type: 'pdf', file_url: '9/b.pdf', file_name: 'b.pdf' },
        { type: 'image', file_url: '9/c.png' },
      ],
      created_at: '2026-03-12 16:00:00',
    },
  ]);
  const [first, second, third, note] = formatChatLines(messages).split('\n');
  expect(first).toBe('  Rivive (Thu, Mar 12, 10:00 AM): [image: a.png]  [message id 7]');
  expect(second).toBe(
    '  Owen (Thu, Mar 12, 11:00 AM): @rivive help @Owen Treharne if (a < 3) b > 4, <name> <a@b.test>  [message id 8]',
  );
  expect(third).toContain('Look at 2*3 [file: b.pdf] [image: c.png]  [message id 9]');
  expect(note).toContain('Describe them as "asked Rivive to …"');
});

// 12 a.m. is hour 0, so 12:15 a.m. gives 15. Seconds are dropped: 7 × 60 + 5 = 425.
test.each([
  ['9:00 PM', 1260],
  ['12:15 a.m.', 15],
  ['at 7:05:30', 425],
  ['25:00', undefined],
])('the clock %j is minute %j of the day', (text, minutes) => {
  expect(parseClockMinutes(text)).toBe(minutes);
});

// A bare number is minutes, and "7:30:00" is hours, minutes and ignored seconds: 7 × 60 + 30 =
// 450.
test.each([
  ['7h 32m', 452],
  ['45 mins', 45],
  ['7:30:00', 450],
  ['90', 90],
  ['soon', undefined],
])('%j lasts %j minutes', (text, minutes) => {
  expect(parseDurationMinutes(text)).toBe(minutes);
});

test('a day stays a day, and a time goes to the shift on its own clocks', () => {
  expect(formatToolTime('2026-09-25')).toBe('Fri, Sep 25');
  // 17:00 in Oslo is 15:00 UTC, which is 11:00 in New York.
  expect(formatToolTime('2026-09-25 17:00:00', 'shift')).toBe('Fri, Sep 25, 11:00 AM');
  // An end without a clock is 18:00 in New York, 22:00 UTC, and so already midnight of the next
  // day in Oslo.
  expect(toShiftWallTime('2026-09-25', true)).toBe('2026-09-26 00:00:00');
  expect(parseDisplayDateTime('2026-09-25T09:30')).toBe('2026-09-25T13:30:00.000Z');
  expect(parseDisplayDateTime('2026-09-25')).toBeUndefined();
  expect([formatMinutes(452), formatMinutes(5), formatMinutes(undefined)]).toEqual(['7h 32m', '5m', '']);
});

test('a shift over midnight goes on in the morning', () => {
  const shift = { start_time: '22:00', end_time: '06:00', time_zone: 'UTC' };
  const at = (time: string) => computeShiftWindow(shift, Date.parse(`2026-03-12T${time}:00Z`));
  // From 22:00 to 06:00 is 360 − 1320 + 1440 = 480 minutes, and 23:30 is 90 minutes in.
  expect(at('23:30')).toMatchObject({ overnight: true, length: 480, inShift: true, sinceStart: 90 });
  // At 07:00, 540 minutes have passed since 22:00, more than the 480 of the shift. So `startAt` is
  // that evening's start and `lastEndAt` is an hour back.
  const morning = at('07:00');
  expect(morning?.inShift).toBe(false);
  expect(new Date(morning?.startAt ?? 0).toISOString()).toBe('2026-03-12T22:00:00.000Z');
  expect(new Date(morning?.lastEndAt ?? 0).toISOString()).toBe('2026-03-12T06:00:00.000Z');
});

// Case and separators don't matter, and an unknown word gives `undefined` instead of some default
// status.
test.each([
  ['In Progress', 'in_progress'],
  ['in-progress', 'in_progress'],
  ['rejected', 'canceled'],
  ['later', undefined],
])('the status %j is %j', (word, key) => {
  expect(toTaskStatusKey(word)).toBe(key);
});
