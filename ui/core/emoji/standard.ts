import pictured from 'generated:emoji-pattern';
import { resolveAssetUrl } from '../assets';

/** The picture of an emoji of one character; flags, skin tones and families have none. */
export const standardEmojiUrl = (emoji: string): string | undefined =>
  pictured.test(emoji) ? resolveAssetUrl(`emoji/${emoji.codePointAt(0)?.toString(16)}.svg`) : undefined;
