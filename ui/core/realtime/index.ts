export { type PusherContextValue, useChannel, usePusher } from './context';
export { buildDmConversationId, PUSHER_CHANNELS, PUSHER_EVENTS } from './names';
export { PusherProvider } from './PusherProvider';
export type * from './payloads';
export type { Resumed } from './resume';
