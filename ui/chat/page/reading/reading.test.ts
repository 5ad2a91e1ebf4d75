/*
 * Runs the pure steps of the reading state on small lists of rows, without React or a server. Each
 * test takes one `Reading` through `followed` and the steps after it, then checks the count in
 * `missed`, the row in `firstNew` or whether the end has been read. Ids become row keys, so
 * message 2 is "2".
 */
import { expect, test } from 'vitest';
import { INES, message, OWEN, own } from '../../data/state/fixtures';
import { answered, BEGINNING, followed, type Reading, read, returned } from './reading';

const from = (sender: number, ...ids: number[]) =>
  ids.map((id) => (sender === INES ? own(id, 'Mine') : message(id)));

/**
 * The two differ in `isSeen` alone: what arrives under `ABOVE` is added to `missed`, under
 * `AT_END` it is not.
 */
const AT_END = { me: INES, unread: 0, isSeen: true };
const ABOVE = { ...AT_END, isSeen: false };

const FIVE = [...from(OWEN, 1, 2), ...from(INES, 3), ...from(OWEN, 4, 5)];

// Others wrote 1, 2, 4 and 5, so the third from the end is 2; the own 3 does not count. For 7
// there is no such row yet, and so no line.
test.each([
  ['nothing unread', FIVE, 0, undefined],
  ['three unread, with an own one among them', FIVE, 3, '2'],
  ['more unread than are loaded', FIVE, 7, undefined],
])('a chat that is opened with %s', (_, rows, unread, firstNew) => {
  // The list forgets the count as soon as the server has answered.
  const opened = followed(BEGINNING, [], { ...AT_END, unread });
  const loaded = followed(opened, rows, AT_END);
  expect(loaded).toMatchObject({ missed: unread });
  expect(loaded.firstNew).toBe(firstNew);
  expect(followed(loaded, rows, AT_END)).toBe(loaded);
});

test('the line for what was unread comes with the older messages that hold it, whatever came meanwhile', () => {
  const opened = followed(BEGINNING, from(OWEN, 3, 4), { ...AT_END, unread: 3 });
  // The first load ended at 4, which stays as `lastUnread`. The third from there is 2, and the own
  // 5 behind it changes nothing.
  const later = followed(read(opened), [...from(OWEN, 1, 2, 3, 4), ...from(INES, 5)], ABOVE);
  expect(later.firstNew).toBe('2');
});

const steps = (start: Reading, ...changes: ((reading: Reading) => Reading)[]) =>
  changes.reduce((reading, change) => change(reading), start);

test('what comes below a reader is counted until they have seen the end', () => {
  const arrive =
    (last: number, now = ABOVE) =>
    (reading: Reading) =>
      followed(reading, [...FIVE, ...from(OWEN, ...[6, 7, 8, 9].filter((id) => id <= last))], now);
  // The first load counts nothing. After `read`, 6 makes `missed` 1 and takes the line; 7 and 8
  // then make it 3 and leave the line at 6.
  const away = steps(BEGINNING, arrive(5), read, arrive(6), arrive(8));
  expect(away).toMatchObject({ missed: 3, firstNew: '6', hasRead: false });
  const back = read(away);
  expect(back).toMatchObject({ missed: 0, firstNew: '6', hasRead: true });
  // Seen at the end, 9 is not missed, but as what came before it was read the line moves on to it.
  expect(steps(back, arrive(9, AT_END))).toMatchObject({ missed: 0, firstNew: '9' });
  expect(returned(back).firstNew).toBeUndefined();
  expect(answered(away).firstNew).toBeUndefined();
});

test('what takes the place of all that was read is to be read as well', () => {
  const seen = read(followed(BEGINNING, FIVE, AT_END));
  // The first list shares no row with the old one, the second adds 6. Both need another `read`,
  // even with the end on the screen.
  for (const rows of [from(OWEN, 20, 21), [...FIVE, ...from(OWEN, 6)]])
    expect(followed(seen, rows, AT_END)).toMatchObject({ missed: 0, hasRead: false });
});

test('own messages are not new, and a chat that is loaded again brings none', () => {
  const opened = followed(BEGINNING, FIVE, AT_END);
  // With 20 and 21 the last known row, 5, is gone. How many came between can't be told, so
  // `missed` stays 0.
  for (const rows of [[...FIVE, ...from(INES, 6)], from(OWEN, 20, 21)])
    expect(followed(opened, rows, ABOVE)).toMatchObject({ missed: 0, hasRead: false });
});

test('what comes above a message that waits to be sent is new as well', () => {
  // The own 9 is the last row before and after, so comparing last rows would overlook 3 and 4.
  const waiting = [...from(OWEN, 1, 2), ...from(INES, 9)];
  const seen = read(followed(BEGINNING, waiting, AT_END));
  const caughtUp = [...from(OWEN, 1, 2, 3, 4), ...from(INES, 9)];
  expect(followed(seen, caughtUp, AT_END)).toMatchObject({ firstNew: '3', hasRead: false });
});

test('what was unread at the opening stays marked for anyone who comes back to the window', () => {
  const opened = followed(BEGINNING, FIVE, { ...AT_END, unread: 1 });
  // `unread` is still set here, which makes `returned` keep the line. Without it the line would
  // go.
  expect(returned(opened).firstNew).toBe('5');
});
