export { type PusherContextValue, usePusher } from './context';
export { buildDmConversationId, PUSHER_CHANNELS, PUSHER_EVENTS } from './names';
export { PusherProvider } from './PusherProvider';
