/*
 * Checks the storage keys built for chat files and profile pictures: how names are cleaned, how
 * the day is written and which folder is chosen.
 */
import { expect, test } from 'vitest';
import { generateChatFileKeyPath, generateProfilePictureKeyPath } from './key-paths';

/**
 * Month 0 is January. The keys use local time as this constructor does, so the expected day holds
 * in any time zone.
 */
const at = new Date(2025, 0, 5, 10, 24, 5, 123);

// `.env` has nothing before its dot, so the whole name becomes the base and the extension follows
// again.
test.each([
  ['Quarterly report (final).pdf', 'Quarterly_report__final_.pdf'],
  ['README', 'README.jpg'],
  ['.env', '_env.env'],
  ['été.Größe.PNG', '_t__Gr__e.PNG'],
  [`${'n'.repeat(150)}.png`, `${'n'.repeat(100)}.png`],
])('a chat file %s is kept as %s under its day', (name, kept) => {
  expect(generateChatFileKeyPath(name, at, 7, 42)).toBe(`VAVIRORORO/2025/01/05/42/${at.getTime()}_${kept}`);
});

test('a file goes to its group’s folder, else to the receiver’s, else to the general one', () => {
  // Prefix, year, month and day come first, so index 4 is the folder.
  const folder = (...ids: [number?, number?]) => generateChatFileKeyPath('a.png', at, ...ids).split('/')[4];
  expect([folder(7, 42), folder(7), folder()]).toEqual(['42', '7', 'general']);
});

test('every profile picture has a folder of its own', () => {
  const key = generateProfilePictureKeyPath(3, 'me at the weir');
  expect(key).toMatch(/^Rizedi_Rezo_ZodUzurIV\/[0-9a-f-]{36}\/3\/me_at_the_weir\.png$/);
  expect(generateProfilePictureKeyPath(3, 'me at the weir')).not.toBe(key);
});
