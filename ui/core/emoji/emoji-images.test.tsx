/*
 * Checks when a text counts as nothing but emoji or is drawn large, and how its emoji become
 * pictures. The rendered cases read the DOM, where a picture's alt holds the very text it
 * replaced.
 */
import { fireEvent, render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { joinPieces } from '../text/pieces';
import { isDrawnLarge, isEmojiOnlyText, renderEmojiText } from './emoji-images';

test.each([
  ['🎉 👍🏽', true, true],
  ['👩‍🌾🇳🇴', true, true],
  [':partyparrot::rivive:clap:', false, true],
  [':nobody-drew-this:', false, false],
  ['5', false, false],
  ['👍 done', false, false],
  ['  ', false, false],
])('%s', (text, isEmojiOnly, isLarge) => {
  expect([isEmojiOnlyText(text), isDrawnLarge(text)]).toEqual([isEmojiOnly, isLarge]);
});

test('emoji in a text become pictures, and what has none stays', () => {
  const { container } = render(
    <p>{joinPieces(renderEmojiText('5 ❤️ at 10:30:45 for 👩‍🌾 :partyparrot: :no-such:'))}</p>,
  );
  const pictures = [...container.querySelectorAll('img')].map(({ alt }) => alt);
  expect(pictures).toEqual(['❤️', ':partyparrot:']);
  // The ":30:" of the time matches as a shortcode, but no custom emoji has that name, so it stays.
  expect(container.textContent).toBe('5  at 10:30:45 for 👩‍🌾  :no-such:');
});

// The alt is what was matched, so falling back to it restores the text as it was typed.
test('an emoji whose picture does not come stands as it was written', () => {
  const { container, getByAltText } = render(<p>{joinPieces(renderEmojiText('Good 🙂 :partyparrot:'))}</p>);
  fireEvent.error(getByAltText('🙂'));
  fireEvent.error(getByAltText(':partyparrot:'));
  expect(container.textContent).toBe('Good 🙂 :partyparrot:');
});
