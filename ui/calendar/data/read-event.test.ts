/*
 * Feeds partial events through `joinAddress`, `hostOf` and `reminderMinutes` to pin which field
 * wins when an event says the same thing in several places, and what comes out when none of them
 * can be used.
 */
import { expect, it } from 'vitest';
import { hostOf, joinAddress, reminderMinutes } from './read-event';

it.each([
  [{ meeting: { join_url: 'https://a.test/1' }, meet_url: 'https://b.test/2' }, 'https://a.test/1'],
  [{ meeting: { join_url: undefined }, meet_url: 'http://b.test/2' }, 'http://b.test/2'],
  [{ meeting: { join_url: 'javascript:alert(1)' } }, undefined],
  [{ meet_url: 'file:///etc/passwd' }, undefined],
  [{ meet_url: ' meet.a.test/stand-up?room=4 ' }, 'https://meet.a.test/stand-up?room=4'],
  [{ meeting: { join_url: 'Room 4.12' }, meet_url: 'WWW.b.test:8080' }, 'https://WWW.b.test:8080'],
  [{ meeting: { join_url: 'javascript:a.test/%0aalert(1)' }, meet_url: 'ines@a.test' }, undefined],
  [{}, undefined],
])('%j is joined at %s', (links, address) => {
  expect(joinAddress({ id: 1, ...links })).toBe(address);
});

it.each([
  [
    { meeting: { host: { name: 'Owen', profile_image_url: 'o.png' } }, organizer: { name: 'Hana' } },
    'Owen',
    'o.png',
  ],
  [
    { participants: [{ name: 'Leila' }, { name: 'Hana', profile_image: 'h.png', is_organizer: true }] },
    'Hana',
    'h.png',
  ],
  [{ organizer: { name: 'Hana' } }, 'Hana', undefined],
  [{}, undefined, undefined],
])('of %j the host is %s', (people, name, picture) => {
  // `hostOf` also returns an id, which `toMatchObject` lets pass.
  expect(hostOf({ id: 1, ...people })).toMatchObject({ name, picture });
});

// "15 minutes" is not JSON, so `parseInt` reads 15; an empty text ends as NaN and gives no entry.
// In the last row the event itself speaks of reminders, so the meeting's 5 is not read.
it.each([
  [{ reminder_minutes_before: [10, 45] }, [10, 45]],
  [{ reminder_minutes_before: ['10', 'soon', '45'] }, [10, 45]],
  [{ reminder_minutes_before: '[10, "45"]' }, [10, 45]],
  [{ reminder_minutes_before: 15 }, [15]],
  [{ reminder_minutes_before: '15 minutes' }, [15]],
  [{ reminder_minutes_before: '' }, []],
  [{ has_reminder: false, reminder_minutes_before: [10] }, []],
  [{ meeting: { has_reminder: true, reminder_minutes_before: 5 } }, [5]],
  [{ has_reminder: true, meeting: { reminder_minutes_before: 5 } }, []],
])('%j reminds %j minutes before', (fields, minutes) => {
  expect(reminderMinutes({ id: 1, ...fields })).toEqual(minutes);
});
