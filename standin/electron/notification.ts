import type * as Electron from 'electron';
import type { NotificationAct } from './control';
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

export function actOnNotification(title: string, act: NotificationAct): void {
  const notification = shown.find((one) => one.title === title);
  if (!notification) throw new Error(`There is no notification "${title}"`);
  if (act === 'click') notification.emit('click', {});
  else if (act === 'close') notification.close();
  else if ('reply' in act) notification.emit('reply', { reply: act.reply }, act.reply);
  else notification.emit('action', { actionIndex: act.action }, act.action);
}
