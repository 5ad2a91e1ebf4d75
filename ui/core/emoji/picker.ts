import { onDemand } from '../on-demand';

/** The picker with its names and words, which are loaded when it is first opened. */
export const EmojiPicker = onDemand(async () => (await import('./EmojiPicker')).EmojiPicker);
