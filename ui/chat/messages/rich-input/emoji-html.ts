import { customEmojiUrlForAlias, standardEmojiUrl } from '../../../core/emoji';
import { GLYPHS } from '../../../core/emoji/emoji-images';

export const emojiUrl = (glyph: string): string | undefined =>
  customEmojiUrlForAlias(glyph) ?? standardEmojiUrl(glyph);

/** The attributes of an emoji's picture in the editor, by which it is known again. */
export const emojiAttributes = (glyph: string) => ({
  'data-glyph': glyph,
  src: emojiUrl(glyph),
  alt: glyph,
  class: 'rivive-emoji',
  draggable: 'false',
});

export const escapeHtml = (text: string): string =>
  text.replace(/[&<>]/g, (sign) => `&#${sign.codePointAt(0)};`);

/** Puts pictures in the place of the emoji that have one. The rest of the text may be HTML. */
export const emojiGlyphsToEditorHtml = (text: string): string =>
  text.replace(GLYPHS, (glyph) => {
    if (!emojiUrl(glyph)) return glyph;
    const attributes = Object.entries(emojiAttributes(glyph)).map(([name, value]) => ` ${name}="${value}"`);
    return `<img${attributes.join('')}>`;
  });
