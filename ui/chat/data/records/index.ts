export {
  type DmConversation,
  type GroupConversation,
  isFormer,
  isTaskChatGroup,
} from './conversation';
export { fileIconKind, VIDEO_EXTENSIONS } from './file-names';
export { contentsOf } from './files';
export { lineOf } from './line';
export * from './message';
export type { PinnedMessage } from './pin';
export type * from './server';
export { groupEventText } from './system-message';
export { formatDuration, formatTime } from './times';
export { transformMessage } from './transform-message';
export { transformThreadMessage } from './transform-thread-message';
