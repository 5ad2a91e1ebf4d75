import { expect, test } from 'vitest';
import { openRecords } from '../records';

test('the files in messages are in the object store, but for two that are lost', () => {
  const { messages, objects } = openRecords(new Date());
  const files = messages.flatMap(({ attachments }) => attachments);
  const lost = files.filter(({ file_url }) => !objects.has(`tarnfield-files/${file_url}`));
  expect(files.length).toBeGreaterThan(50);
  expect(lost.map(({ file_name }) => file_name)).toEqual([
    'kiln-lane-hall.jpg',
    'the-post-after-the-flood.jpg',
  ]);
});
