export type { DmConversation, GroupConversation } from './conversation';
export * from './message';
export type { PinnedMessage } from './pin';
export type * from './server';
export type { ThreadReply } from './thread';
