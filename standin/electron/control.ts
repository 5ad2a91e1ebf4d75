/** How a test controls the person and the system around the stand-in: the messages and both ends of their channel. */
import type { ChildProcess } from 'node:child_process';
import type * as Electron from 'electron';

/** What the shell cannot do and only records, with the arguments of each call. */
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

/** What is chosen in the next dialog or menu of each kind. By default it is dismissed, and files go to the downloads. */
export interface Choices {
  /** The text of a button. */
  messageBox?: string;
  /** The path, or '' to cancel. */
  saveDialog?: string;
  /** The label or the role of an item. */
  popupMenu?: string;
}

export type NotificationAction = 'click' | 'close' | { reply: string } | { action: number };
export type PowerEvent = 'suspend' | 'resume' | 'lock-screen' | 'unlock-screen';

/** The shell waits for a notification or menu item that does not exist yet. */
export interface Control {
  calls<Member extends keyof RecordedCalls>(member: Member): Promise<RecordedCalls[Member][]>;
  choose(choices: Choices): Promise<void>;
  /** Acts on the latest notification with this title. */
  actOnNotification(title: string, action: NotificationAction): Promise<void>;
  /** Chooses an item of the application's menu by its label or its role. */
  clickMenuItem(name: string): Promise<void>;
  power(event: PowerEvent): Promise<void>;
  /** Sets the seconds since the last input. */
  setIdleTime(seconds: number): Promise<void>;
  /** Activates the application from the dock, or starts it a second time. */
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
  const request =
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
    calls: request('calls'),
    choose: request('choose'),
    actOnNotification: request('actOnNotification'),
    clickMenuItem: request('clickMenuItem'),
    power: request('power'),
    setIdleTime: request('setIdleTime'),
    call: request('call'),
  };
}

/** Long enough for a busy machine. */
const TIMEOUT_MS = 30_000;

/** The shell's end. */
export function offerControl(control: Control): void {
  const run = async ({ method, args }: Request): Promise<unknown> => {
    const deadline = Date.now() + TIMEOUT_MS;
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
    run(request).then(
      (result) => process.send?.({ id, result } satisfies Answer),
      (error: Error) => process.send?.({ id, error: error.message } satisfies Answer),
    );
  });
}
