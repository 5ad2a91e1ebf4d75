/*
 * Lists the components that run beside the screens, each with its loader and the conditions for
 * mounting it. `BackgroundHandlers` drops the `main` entries of other windows once, when its
 * module loads. On each render it then holds back entries without `atOnce` until the page is at
 * rest, and entries without `signedOut` until the sign-in is complete. The position in the
 * filtered list becomes the React key, which stays stable because the list is built once.
 */
import type { ComponentType } from 'react';
import { desktop } from '../core/desktop';

/**
 * The two flags are independent and both conditions must hold: `atOnce` does not lift the need for
 * a sign-in, nor does `signedOut` lift the wait for rest.
 */
interface BackgroundHandler {
  /** Brings a component that is kept mounted beside the screens, while somebody is signed in. */
  load(): Promise<ComponentType>;
  /** `main`: one window does it for all, or it belongs to the work there. */
  windows: 'main' | 'every';
  /** It answers a key or a click, or must not miss what happens: else it is loaded once the page is at rest. */
  atOnce?: boolean;
  /** Also before the sign-in. */
  signedOut?: boolean;
}

/** What the areas do whichever screen is open. */
export const BACKGROUND: readonly BackgroundHandler[] = [
  {
    // The import yields a module, while `load` promises the component itself, so the named export
    // is taken out here.
    load: async () => (await import('../core/session/HeartbeatRunner')).HeartbeatRunner,
    windows: 'every',
    atOnce: true,
  },
  {
    load: async () => (await import('../chat/data/PresenceRunner')).PresenceRunner,
    windows: 'every',
    atOnce: true,
  },
  {
    load: async () => (await import('../core/images/ImageCacheSettings')).ImageCacheSettings,
    windows: 'every',
    atOnce: true,
  },
  {
    // With both flags set, this passes the filter on the very first render, whatever the state of
    // session and page.
    load: async () => (await import('../shell/ShowToastListener')).ShowToastListener,
    windows: 'every',
    atOnce: true,
    signedOut: true,
  },
  {
    load: async () => (await import('../shell/AboutDialogHost')).AboutDialogHost,
    windows: 'every',
    atOnce: true,
    signedOut: true,
  },
  {
    // Needs no sign-in but still waits for rest, or for an `@` typed before that.
    load: async () => (await import('../core/controls/Titles')).Titles,
    windows: 'every',
    signedOut: true,
  },
  {
    load: async () => (await import('../shell/notices/DiagnosticPanelToggle')).DiagnosticPanelToggle,
    windows: 'every',
    signedOut: true,
  },
  {
    load: async () => (await import('../shell/keyboard/KeyboardShortcuts')).KeyboardShortcuts,
    windows: 'every',
    atOnce: true,
  },
  {
    load: async () => (await import('../core/window/WriteOn')).WriteOn,
    windows: 'every',
    atOnce: true,
  },
  {
    load: async () => (await import('../core/window/ShortenedTextNotice')).ShortenedTextNotice,
    windows: 'every',
    atOnce: true,
  },
  {
    // In any window but the main one this entry is filtered out before `onDemand` wraps it, so its
    // loader is not called from there.
    load: async () => (await import('../calendar/calls/CallManager')).CallManager,
    windows: 'main',
    atOnce: true,
  },
  {
    load: async () => (await import('../shell/notices/NotificationsHost')).NotificationsHost,
    windows: 'main',
    atOnce: true,
  },
  {
    // Without either flag it waits for both the sign-in and the rest. A change of `loginCompleted`
    // starts the wait for rest again.
    load: async () =>
      (await import('../chat/data/GlobalIncomingMessageHandler')).GlobalIncomingMessageHandler,
    windows: 'every',
  },
  { load: async () => (await import('./ScreensAhead')).ScreensAhead, windows: 'main' },
  { load: async () => (await import('../chat/page/ChatLinks')).ChatLinks, windows: 'main' },
  {
    load: async () =>
      (await import('../tasks/task-chat/TaskChatBackgroundHandler')).TaskChatBackgroundHandler,
    windows: 'main',
  },
  {
    load: async () => (await import('../tasks/description/KeptDescriptions')).KeptDescriptions,
    windows: 'main',
  },
  {
    load: async () => (await import('../calendar/reminders/ReminderStarter')).ReminderStarter,
    windows: 'main',
  },
  {
    load: async () => (await import('../assistant/reminders/AssistantReminders')).AssistantReminders,
    windows: 'main',
  },
  {
    // The `@` key is meant for this one, but it sets the state that all waiting entries share, so
    // they mount along with it.
    load: async () => (await import('../assistant/chat-agent/ChatAgent')).ChatAgent,
    windows: 'every',
  },
  {
    load: async () => (await import('../shell/notices/PermissionQuestion')).PermissionQuestion,
    windows: 'main',
  },
  {
    load: async () => (await import('../shell/OfferCorner')).OfferCorner,
    windows: 'main',
    atOnce: true,
  },
  {
    load: async () => (await import('../attendance/work-time/GlobalCheckoutPopup')).GlobalCheckoutPopup,
    windows: 'main',
    atOnce: true,
  },
  ...(desktop()
    ? [
        {
          // `as const` keeps the literal type: inside the spread conditional, `windows` would
          // widen to `string` and no longer fit `BackgroundHandler`.
          load: async () => (await import('../core/window/GoOnAfterRestart')).GoOnAfterRestart,
          windows: 'main' as const,
          atOnce: true,
        },
      ]
    : [
        // The desktop process reminds by itself.
        {
          load: async () => (await import('../attendance/work-time/WebBRBReminder')).WebBRBReminder,
          windows: 'main' as const,
        },
      ]),
];
