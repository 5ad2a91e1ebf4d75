/** How a test plays the person and the system around the stand-in shell: the messages, and both ends of their channel. */
import type { ChildProcess } from 'node:child_process';
import type * as Electron from 'electron';

/** What the shell cannot carry out and therefore only records: each member with the arguments of a call. */
export interface RecordedCalls {
  'app.relaunch': [];
  'app.setBadgeCount': [count: number];
  'app.setLoginItemSettings': [settings: Electron.Settings];
  'clipboard.write': [types: string[]];
  'dialog.showMessageBox': [options: Electron.MessageBoxOptions];
  'dialog.showSaveDialog': [options: Electron.SaveDialogOptions];
  'Menu.popup': [items: string[]];
  'Menu.setApplicationMenu': [items: string[]];
  'Notification.show': [options: Electron.NotificationConstructorOptions];
  'shell.openExternal': [url: string];
  'shell.showItemInFolder': [path: string];
  'BrowserWindow.flashFrame': [on: boolean];
  'BrowserWindow.setAlwaysOnTop': [on: boolean, level?: string];
  'BrowserWindow.setProgressBar': [progress: number, options?: Electron.ProgressBarOptions];
}

/**
 * What the person chooses in the next dialog or menu of each kind. What they are not told to answer they dismiss, but a
 * file is then saved into their downloads.
 */
export interface Choices {
  /** The text of a button. */
  messageBox?: string;
  /** The path to save under, or nothing ('') to cancel. */
  saveDialog?: string;
  /** The label or the role of an item. */
  popupMenu?: string;
}

export type NotificationAct = 'click' | 'close' | { reply: string } | { action: number };
export type PowerEvent = 'suspend' | 'resume' | 'lock-screen' | 'unlock-screen';

/** Whatever a request names (a notification, a menu item) may still be a moment away: the shell waits for it. */
export interface Control {
  calls<Member extends keyof RecordedCalls>(member: Member): Promise<RecordedCalls[Member][]>;
  choose(choices: Choices): Promise<void>;
  /** Acts on the latest notification with this title. */
  actOnNotification(title: string, act: NotificationAct): Promise<void>;
  /** Chooses an item of the application's menu by its label or its role. */
  clickMenuItem(name: string): Promise<void>;
  power(event: PowerEvent): Promise<void>;
  /** Seconds since the last input, as the system tells them from now on. */
  setIdleTime(seconds: number): Promise<void>;
  /** The person calls the application from the dock, or starts it a second time. */
  call(event: 'activate' | 'second-instance'): Promise<void>;
}

interface Request {
  id: number;
  method: keyof Control;
  args: unknown[];
}

type Answer = { id: number; result: unknown } | { id: number; error: string };

/** The test's end. The shell must have been started with an `ipc` channel. */
export function controlOver(shell: ChildProcess): Control {
  let lastId = 0;
  const ask =
    (method: keyof Control) =>
    (...args: unknown[]): Promise<never> =>
      new Promise((resolve, reject) => {
        const id = ++lastId;
        const settle = (answer: Answer) => {
          if (answer.id !== id) return;
          stop();
          if ('error' in answer) reject(new Error(answer.error));
          else resolve(answer.result as never);
        };
        const leave = () => {
          stop();
          reject(new Error(`The shell ended before it answered ${method}`));
        };
        const stop = () => shell.off('message', settle).off('exit', leave);
        shell.on('message', settle).on('exit', leave);
        shell.send({ id, method, args } satisfies Request);
      });
  return {
    calls: ask('calls'),
    choose: ask('choose'),
    actOnNotification: ask('actOnNotification'),
    clickMenuItem: ask('clickMenuItem'),
    power: ask('power'),
    setIdleTime: ask('setIdleTime'),
    call: ask('call'),
  };
}

/** A busy machine is slow, not wrong. */
const PATIENCE_MS = 30_000;

/** The shell's end. */
export function offerControl(control: Control): void {
  const act = async ({ method, args }: Request): Promise<unknown> => {
    const deadline = Date.now() + PATIENCE_MS;
    for (;;) {
      try {
        return await (control[method] as (...args: unknown[]) => Promise<unknown>)(...args);
      } catch (error) {
        if (Date.now() > deadline) throw error;
        await new Promise((resolve) => setTimeout(resolve, 20));
      }
    }
  };
  process.on('message', (request: Request) => {
    const { id } = request;
    act(request).then(
      (result) => process.send?.({ id, result } satisfies Answer),
      (error: Error) => process.send?.({ id, error: error.message } satisfies Answer),
    );
  });
}
