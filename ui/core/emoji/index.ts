export {
  type CustomEmoji,
  customEmojiTable,
  customEmojiUrlForAlias,
  encodeCustomEmojiShortcodes,
  findCustomEmoji,
  getCustomEmojiUrl,
  shortcodesToAliases,
} from './custom';
export { EmojiImage, renderEmojiGlyphs } from './emoji-images';
export { replaceEmoticons } from './emoticons';
export { EmojiPicker } from './picker';
export { pushRecentEmoji, readRecentEmoji } from './recent';
export { standardEmojiUrl } from './standard';
