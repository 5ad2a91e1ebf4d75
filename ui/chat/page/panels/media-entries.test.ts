/*
 * Runs `arrangedMedia` over four messages given twice and compares a short text for each entry:
 * name, kind, ending and size, with what is empty left out. The messages hold both forms of
 * attachments, a JSON text and an array, and two things that must not appear: a voice message and
 * a deleted one.
 */
import { expect, test } from 'vitest';
import type { MediaMessage } from '../../data/media-lists';
import { arrangedMedia } from './media-entries';

/**
 * The id is also the day, so a higher id is newer.
 */
const message = (id: number, fields: object): MediaMessage => ({
  id,
  sender: { id: 900 + id, name: id === 1 ? 'Zoé Ménard' : 'Owen Treharne' },
  created_at: `2025-03-0${id} 10:00:00`,
  ...fields,
});

const SHARED = [
  message(1, {
    attachments: JSON.stringify([
      { file_url: 'k/1', file_name: 'weir.jpg', type: 'image', file_size: 1536 },
      { file_url: 'k/2', file_name: 'weir.mov', type: 'video' },
    ]),
  }),
  message(2, { attachments: [{ file_url: 'k/3', file_name: 'Offer.PDF', type: 'pdf' }] }),
  message(3, { attachments: [{ file_url: 'k/4', file_name: 'voice_1.m4a', type: 'voice' }] }),
  message(4, { is_deleted: true, attachments: [{ file_url: 'k/5', file_name: 'a.pdf', type: 'pdf' }] }),
];

const shown = (...how: [string, 'Newest' | 'Oldest']) =>
  // Pictures and files of one message come with both lists.
  arrangedMedia([...SHARED, ...SHARED], ...how).map(({ fileName, kind, ext, size }) =>
    [fileName, kind, ext, size].filter(Boolean).join(' '),
  );

// Both files of message 1 have the same time. The sort is stable, so they keep the order they have
// in the message.
test('every picture, video and file stands there once, in the order asked for', () => {
  expect(shown('', 'Newest')).toEqual([
    'Offer.PDF file pdf',
    'weir.jpg image jpg 1.5 KB',
    'weir.mov video mov',
  ]);
  expect(shown(' ', 'Oldest')[0]).toBe('weir.jpg image jpg 1.5 KB');
});

// "menard" finds "Zoé Ménard" because `plainLetters` is applied to the search and to the names
// alike.
test.each([
  ['offer', ['Offer.PDF file pdf']],
  ['menard', ['weir.jpg image jpg 1.5 KB', 'weir.mov video mov']],
  ['turbine', []],
])('%j finds files by their name or sender', (search, found) => {
  expect(shown(search, 'Newest')).toEqual(found);
});
