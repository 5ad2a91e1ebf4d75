/*
 * Checks which files a paste yields when the clipboard offers pictures, text and HTML side by
 * side. Each row names the files, the texts beside them and the file names that should remain.
 */
import { expect, it } from 'vitest';
import { pastedFiles } from './pasted-files';

const PICTURE = new File(['x'], 'image.png', { type: 'image/png' });
const SHEET = new File(['x'], 'sheet.pdf', { type: 'application/pdf' });

// The tab of the empty cells is trimmed away, so the table in the HTML alone marks them as cells.
// "Zero" has no table, but is neither a picture's address nor the name of a file.
it.each([
  ['a screenshot', [PICTURE], {}, ['image.png']],
  ['a picture of a page', [PICTURE], { 'text/html': '<img src="a.png">' }, ['image.png']],
  ['a picture with its address', [PICTURE], { 'text/plain': 'https://a.test/b.png' }, ['image.png']],
  [
    'copied files with their names',
    [PICTURE, SHEET],
    { 'text/plain': 'image.png\nsheet.pdf' },
    ['image.png', 'sheet.pdf'],
  ],
  ['cells', [PICTURE], { 'text/plain': '1\t2', 'text/html': '<table><td>1<td>2</table>' }, []],
  ['empty cells', [PICTURE], { 'text/plain': '\t', 'text/html': '<table><td><td></table>' }, []],
  ['words that were drawn as well', [PICTURE], { 'text/plain': 'Zero' }, []],
])('of %s on the clipboard what is meant is pasted', (_, files, texts: Record<string, string>, names) => {
  // Like a real clipboard, it answers an absent format with an empty string.
  const clipboard = { files, getData: (type: string) => texts[type] ?? '' } as unknown as DataTransfer;
  expect(pastedFiles(clipboard).map(({ name }) => name)).toEqual(names);
});
