import { type ComponentProps, type ReactNode, useState } from 'react';
import { cn } from '../controls';
import { joinPieces } from '../text/pieces';
import { customEmojiUrlForAlias, getCustomEmojiUrl } from './custom';
import { standardEmojiUrl } from './standard';

/** A whole emoji: a flag, a keycap, or pictographs joined into one, with their skin tones. */
const GLYPH =
  '\\p{RI}\\p{RI}|[0-9#*]\\uFE0F?\\u20E3|\\p{ExtPict}[\\uFE0F\\p{EMod}]?[\\u{E0020}-\\u{E007F}]*(?:\\u200D\\p{ExtPict}[\\uFE0F\\p{EMod}]?)*';
export const GLYPHS = new RegExp(GLYPH, 'gu');
const GLYPHS_AND_SHORTCODES = new RegExp(`:(?:rivive:)?([\\w-]+):|${GLYPH}`, 'gu');

/** Whether a text is nothing but emoji. */
export const isEmojiOnlyText = (text: string): boolean =>
  /^(?:\s|\u200D|\uFE0F|\p{ExtPict}|\p{RI}|\p{EMod})+$/u.test(text) && text.trim() !== '';

/** Whether a message is drawn large: it is nothing but emoji, the house's own among them. */
export const isDrawnLarge = (text: string): boolean =>
  isEmojiOnlyText(
    text.replace(/:(?:rivive:)?([\w-]+):/g, (typed, name) => (getCustomEmojiUrl(name) ? '🙂' : typed)),
  );

/** Draws the parts of a text that `draw` has a picture for, and leaves the rest as it is. */
export function replaceGlyphs(
  text: string,
  pattern: RegExp,
  draw: (match: string[]) => ReactNode,
): ReactNode[] {
  const pieces: ReactNode[] = [];
  let end = 0;
  for (const match of text.matchAll(pattern)) {
    const picture = draw(match);
    if (!picture) continue;
    pieces.push(text.slice(end, match.index), picture);
    end = match.index + match[0].length;
  }
  pieces.push(text.slice(end));
  return pieces;
}

interface PictureProps extends ComponentProps<'img'> {
  src: string;
  /** The emoji. */
  alt: string;
  /** What stands there where the picture does not come: readers still see what was written. */
  otherwise?: ReactNode;
}

function Picture({ otherwise, ...image }: PictureProps) {
  const [broken, setBroken] = useState('');
  if (image.src === broken) return otherwise ?? image.alt;
  // biome-ignore lint/a11y/useAltText: it is among the properties
  return <img {...image} draggable={false} loading="lazy" onError={() => setBroken(image.src)} />;
}

/** The pieces of a text with the pictures of its emoji, as high as its lines allow. */
export function renderEmojiText(text: string): ReactNode[] {
  return replaceGlyphs(text, GLYPHS_AND_SHORTCODES, ([emoji = '', name]) => {
    const custom = name ? getCustomEmojiUrl(name) : customEmojiUrlForAlias(emoji);
    const url = custom || (name ? null : standardEmojiUrl(emoji));
    const width = custom ? 'w-auto max-w-[2.4em] object-contain' : 'w-[1.4em]';
    return (
      url && <Picture src={url} alt={emoji} className={`inline-block h-[1.4em] align-[-0.3em] ${width}`} />
    );
  });
}

interface EmojiImageProps {
  emoji: string;
  /** Pixels. */
  size?: number;
  /** The name of a custom emoji. */
  customEmoji?: string | null;
  /** Whether a custom emoji also shows where only its glyph is given. */
  inferCustomFromGlyph?: boolean;
  className?: string;
}

/** The picture of one emoji, or the glyph itself where there is none. */
export function EmojiImage({
  emoji,
  size = 22,
  customEmoji,
  inferCustomFromGlyph = true,
  className,
}: EmojiImageProps) {
  const custom = customEmoji
    ? getCustomEmojiUrl(customEmoji)
    : inferCustomFromGlyph && customEmojiUrlForAlias(emoji);
  const url = custom || standardEmojiUrl(emoji);
  const glyph = (
    <span className={cn('leading-none', className)} style={{ fontSize: size }}>
      {emoji}
    </span>
  );
  if (!url) return glyph;
  return (
    <Picture
      src={url}
      alt={emoji}
      otherwise={glyph}
      width={size}
      height={size}
      className={cn('inline-block object-contain', className)}
      style={{ width: size, height: size }}
    />
  );
}

/** A text with the standard pictures of its emoji, for lines of a fixed size. */
export function renderEmojiGlyphs(text: string, size = 20): ReactNode {
  const draw = ([emoji = '']: string[]) =>
    standardEmojiUrl(emoji) && (
      <EmojiImage emoji={emoji} size={size} inferCustomFromGlyph={false} className="align-[-2px]" />
    );
  return joinPieces(replaceGlyphs(text, GLYPHS, draw));
}
