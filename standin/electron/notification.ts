/*
 * Keeps the notifications that are shown and not yet closed in one list, shared by the
 * application, its pages and the test's control. `show` records and adds a notification, and
 * `close` removes it. What a person would do to it arrives through `actOnNotification` as events
 * on the same object, which for a page are reported back.
 */
import type * as Electron from 'electron';
import type { NotificationAction } from './control';
import type { NoticeEvent, PageNotice } from './page/notification';
import { record } from './records';
import { type Part, strictEmitter } from './strict-emitter';

/** Latest first. */
const shown: Notification[] = [];

export class Notification extends strictEmitter('Notification') implements Part<Electron.Notification> {
  static isSupported(): boolean {
    return true;
  }

  readonly title: string;
  readonly #options: Electron.NotificationConstructorOptions;

  constructor(options: Electron.NotificationConstructorOptions = {}) {
    super();
    this.title = options.title ?? '';
    this.#options = options;
  }

  show(): void {
    record('Notification.show', this.#options);
    shown.unshift(this);
    this.emit('show');
  }

  close(): void {
    // One that is not in the list is left alone, so a second `close` emits nothing.
    const index = shown.indexOf(this);
    if (index < 0) return;
    shown.splice(index, 1);
    this.emit('close', {});
  }
}

/** Shows the notification of a page. */
export function showForPage(
  { silent, ...options }: Omit<PageNotice, 'id'>,
  report: (type: NoticeEvent['type']) => void,
): void {
  const notification = new Notification({ ...options, silent: silent ?? false });
  // The listeners must be added before `show`, which emits its event at once.
  for (const type of ['show', 'click', 'close'] as const) notification.on(type, () => report(type));
  notification.show();
}

export function actOnNotification(title: string, action: NotificationAction): void {
  const notification = shown.find((one) => one.title === title);
  if (!notification) throw new Error(`There is no notification "${title}"`);
  // A click, a reply or an action leaves the notification in the list, so it can be acted on
  // again.
  if (action === 'click') notification.emit('click', {});
  else if (action === 'close') notification.close();
  else if ('reply' in action) notification.emit('reply', { reply: action.reply }, action.reply);
  else notification.emit('action', { actionIndex: action.action }, action.action);
}
