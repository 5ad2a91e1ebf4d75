/*
 * Checks the greeting for an hour, the hour in a time zone, and the first name.
 */
import { expect, it } from 'vitest';
import { currentHourInZone, firstName, greetingAt } from './greeting';

// The limits at 5, 12 and 17 are tried a minute before and on the hour.
it.each([
  ['04:59', 'Working late 🌙'],
  ['05:00', 'Good morning ☀️'],
  ['11:59', 'Good morning ☀️'],
  ['12:00', 'Good afternoon 👋'],
  ['16:59', 'Good afternoon 👋'],
  ['17:00', 'Good evening 🌙'],
  ['00:00', 'Working late 🌙'],
])('greets at %s in the display zone with %s', (clock, greeting) => {
  const hour = currentHourInZone('Asia/Tokyo', Date.parse(`2026-03-02T${clock}:00+09:00`));
  const { text, sign } = greetingAt(hour);
  expect(`${text} ${sign}`).toBe(greeting);
});

it('goes by the clock of the machine in a zone that does not exist', () => {
  // Built from local parts, so the hour is 9 in whatever zone the test runs.
  const now = new Date(2026, 2, 2, 9, 30);
  expect(currentHourInZone('Nowhere/Atoll', now.getTime())).toBe(9);
});

// The name is cut at the first blank or full stop, so a leading blank leaves nothing.
it.each([
  ['Ines Halvorsen', 'Ines'],
  ['J.R. Pike', 'J'],
  ['Ines', 'Ines'],
  [' Ines', ''],
  [undefined, ''],
])('of the name %j greets with %j', (name, first) => {
  expect(firstName(name)).toBe(first);
});
