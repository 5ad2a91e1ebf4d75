import type * as Electron from 'electron';
import type { NotificationAct } from './control';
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
    const index = shown.indexOf(this);
    if (index < 0) return;
    shown.splice(index, 1);
    this.emit('close', {});
  }
}

/** A page's own notice is one of the system's as well. */
export function showForPage(
  { silent, ...options }: Omit<PageNotice, 'id'>,
  tell: (happening: NoticeEvent['happening']) => void,
): void {
  const notification = new Notification({ ...options, silent: silent ?? false });
  for (const happening of ['show', 'click', 'close'] as const)
    notification.on(happening, () => tell(happening));
  notification.show();
}

export function actOnNotification(title: string, act: NotificationAct): void {
  const notification = shown.find((one) => one.title === title);
  if (!notification) throw new Error(`There is no notification "${title}"`);
  if (act === 'click') notification.emit('click', {});
  else if (act === 'close') notification.close();
  else if ('reply' in act) notification.emit('reply', { reply: act.reply }, act.reply);
  else notification.emit('action', { actionIndex: act.action }, act.action);
}
