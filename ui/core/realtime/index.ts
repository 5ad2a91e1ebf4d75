export { type PusherContextValue, useChannel, usePusher } from './context';
export { buildDmConversationId, PUSHER_CHANNELS } from './names';
export { PusherProvider } from './PusherProvider';
export type * from './payloads';
export type { Resumed } from './resume';
