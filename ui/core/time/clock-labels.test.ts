/*
 * Checks the conversion between labels and 24-hour texts, noon and midnight included.
 */
import { expect, test } from 'vitest';
import { quarterHourTimes, timeLabelTo24h, toTimeLabel } from './index';

test('clock times are written and read as in the lists of times', () => {
  // Index 49 is 12 hours of four quarters plus one: 12:15pm.
  expect([quarterHourTimes[0], quarterHourTimes[49], quarterHourTimes.length]).toEqual([
    '12:00am',
    '12:15pm',
    96,
  ]);
  expect(['00:15', '13:00', ''].map(toTimeLabel)).toEqual(['12:15am', '1:00pm', '']);
  // "19:15" lacks am or pm, so it falls back to midnight.
  expect(['12:30AM', '12:05pm', '7:15pm', '19:15'].map(timeLabelTo24h)).toEqual([
    '00:30',
    '12:05',
    '19:15',
    '00:00',
  ]);
});
