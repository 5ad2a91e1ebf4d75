import type { DesktopBridge, EventChannels, SubscribableEvent } from '../../bridge';

declare global {
  interface Window {
    rivive?: DesktopBridge;
  }
}

/** The desktop process's services, or nothing in a plain browser. That test alone tells the two apart. */
export const desktop = (): DesktopBridge | undefined => window.rivive;

type Callback<C extends SubscribableEvent> = (event: object, payload: EventChannels[C]) => void;

const subscriptions = new Map<string, Map<unknown, () => void>>();

/** Subscribes the callback itself to an event of the desktop process; `offDesktopEvent` takes it back. */
export function onDesktopEvent<C extends SubscribableEvent>(channel: C, callback: Callback<C>): void {
  const held = subscriptions.get(channel) ?? new Map<unknown, () => void>();
  subscriptions.set(channel, held);
  if (held.has(callback)) return;
  const end = desktop()?.events.on(channel, callback);
  if (end) held.set(callback, end);
}

export function offDesktopEvent<C extends SubscribableEvent>(channel: C, callback: Callback<C>): void {
  const held = subscriptions.get(channel);
  held?.get(callback)?.();
  held?.delete(callback);
}
