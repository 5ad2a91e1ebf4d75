/*
 * Keeps one handler for each channel in a map, which `ipcMain` fills and `answerRequest` reads. A
 * second handler for a channel throws until the first is removed.
 */
import type * as Electron from 'electron';
import { type Part, strictEmitter } from './strict-emitter';

type Handler = Parameters<Electron.IpcMain['handle']>[1];

const handlers = new Map<string, Handler>();

class IpcMain extends strictEmitter('ipcMain') implements Part<Electron.IpcMain> {
  handle(channel: string, handler: Handler): void {
    if (handlers.has(channel)) throw new Error(`Attempted to register a second handler for '${channel}'`);
    handlers.set(channel, handler);
  }

  removeHandler(channel: string): void {
    handlers.delete(channel);
  }
}

export const ipcMain = new IpcMain();

/**
 * Being async, it turns a missing handler or a handler's own throw into a rejection.
 */
export async function answerRequest(
  channel: string,
  event: Electron.IpcMainInvokeEvent,
  args: unknown[],
): Promise<unknown> {
  const handler = handlers.get(channel);
  if (!handler) throw new Error(`No handler registered for '${channel}'`);
  return handler(event, ...args);
}
