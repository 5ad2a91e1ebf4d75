/*
 * Makes all the emoji files and lets sharp read the custom ones back: the format must match the
 * ending in the table, and exactly the gifs must have more than one page.
 */
import sharp from 'sharp';
import { expect, it } from 'vitest';
import { customEmojiTable } from '../../ui/core/emoji/custom';
import { emojiFiles } from '.';

it('draws every custom emoji in the format that its file is named after, moving where that can', async () => {
  const files = await emojiFiles();
  const made = customEmojiTable.map(async ({ file }) => {
    const { format, pages = 1 } = await sharp(files.get(`custom-emojis/${file}`)).metadata();
    return [file, format.replace('jpeg', 'jpg'), pages > 1];
  });
  const named = customEmojiTable.map(({ file }) => [file, file.split('.')[1], file.endsWith('gif')]);
  expect(await Promise.all(made)).toEqual(named);
});
