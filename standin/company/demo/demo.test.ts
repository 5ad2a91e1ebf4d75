/*
 * Checks the demo company as openRecords puts it together, rather than the modules that feed it:
 * the files named in messages must be found in the store, and due dates must follow from the
 * moment given.
 */
import { expect, test } from 'vitest';
import { openRecords } from '../records';

test('the files in messages are in the object store, but for two that are lost', () => {
  const { messages, objects } = openRecords(new Date());
  const files = messages.flatMap(({ attachments }) => attachments);
  // The bucket's name stands before the file's key, so the lookup has to join the two.
  const lost = files.filter(({ file_url }) => !objects.has(`tarnfield-files/${file_url}`));
  expect(files.length).toBeGreaterThan(50);
  expect(lost.map(({ file_name }) => file_name)).toEqual([
    'kiln-lane-hall.jpg',
    'the-post-after-the-flood.jpg',
  ]);
});

test('the tasks of the tables end on the days that stand there', () => {
  const now = new Date('2026-03-12T11:24:00Z');
  const dueOf = (name: string) => openRecords(now).tasks.find(({ identifier }) => identifier === name)?.due;
  expect(['RB-241', 'GF-118', 'DM-12', 'GF-97'].map(dueOf)).toEqual([
    new Date('2026-03-11T18:00:00Z'),
    new Date('2026-03-12T18:00:00Z'),
    new Date('2026-03-25T18:00:00Z'),
    null,
  ]);
});
