import { onDemand } from '../on-demand';

/** The picker with its names and words. */
export const EmojiPicker = onDemand(async () => (await import('./EmojiPicker')).EmojiPicker, { ahead: true });
