/*
 * Turns console calls, uncaught exceptions and entries of the browser's log into one message shape
 * for a single listener. The events arrive only while the session's `Runtime` and `Log` domains
 * are enabled, which is not done here.
 */
import type * as Electron from 'electron';
import type { Protocol, Session } from './chromium/connection';

type Message = Pick<
  Electron.WebContentsConsoleMessageEventParams,
  'level' | 'message' | 'sourceId' | 'lineNumber'
>;

/**
 * Serves both the types of console calls and the levels of log entries; a kind not listed, such as
 * `log`, becomes `info`.
 */
const LEVELS: Partial<Record<string, Message['level']>> = {
  error: 'error',
  assert: 'error',
  warning: 'warning',
  debug: 'debug',
  verbose: 'debug',
};

const levelOf = (kind: string) => LEVELS[kind] ?? 'info';

const textOf = ({ value, description, type }: Protocol.Runtime.RemoteObject) =>
  description ?? String(value ?? type);

/** Reports every line of a page's console. */
export function onConsoleMessage(session: Session, listener: (message: Message) => void): void {
  session.on('Runtime.consoleAPICalled', ({ type, args, stackTrace }) => {
    const { url = '', lineNumber = 0 } = stackTrace?.callFrames[0] ?? {};
    listener({ level: levelOf(type), message: args.map(textOf).join(' '), sourceId: url, lineNumber });
  });
  session.on('Runtime.exceptionThrown', ({ exceptionDetails: { text, exception, url = '', lineNumber } }) => {
    listener({
      level: 'error',
      message: `${text} ${exception?.description ?? ''}`,
      sourceId: url,
      lineNumber,
    });
  });
  session.on('Log.entryAdded', ({ entry: { level, text, url = '', lineNumber = 0 } }) => {
    listener({ level: levelOf(level), message: text, sourceId: url, lineNumber });
  });
}
