import type { ReactNode } from 'react';
import { PusherContext, type PusherContextValue } from './context';

const silent = {
  pusher: {},
  subscribeToChannel: () => ({ bind_global() {}, unbind_global() {} }),
  unsubscribeFromChannel() {},
  dropChannel() {},
} as unknown as PusherContextValue;

/** For tests that fire the window events themselves: nothing comes by the channels. */
export const SilentRealtime = ({ children }: { children: ReactNode }) => (
  <PusherContext value={silent}>{children}</PusherContext>
);
