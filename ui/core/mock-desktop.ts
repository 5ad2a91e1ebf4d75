import { vi } from 'vitest';
import type { DesktopBridge } from '../../bridge';

type Answer = () => Promise<unknown>;
export const done: Answer = async () => ({ success: true });

/** Puts the page into the desktop application, whose process answers as told. Returns the requests it got. */
export function mockDesktop(
  answers: { [group in 'auth' | 'app' | 'updater']?: Record<string, Answer> } = {},
) {
  const listeners = new Map<string, (event: object, payload: unknown) => void>();
  const auth = {
    loadCredentials: vi.fn(async () => ({ success: false, message: 'No saved credentials' })),
    saveCredentials: vi.fn(done),
    clearCredentials: vi.fn(done),
    loginSuccess: vi.fn(done),
    endSession: vi.fn(done),
    onSessionEnded: vi.fn((_: (ended: { token: string }) => void) => () => {}),
    ...answers.auth,
  };
  const app = {
    getDeviceInfo: async () => ({
      success: true,
      platform: 'desktop_windows',
      device_id: 'd-1',
      device_model: 'KILN-LANE-04',
      os_version: 'Windows 11',
      app_version: '1.0.0',
    }),
    downloadUpdate: vi.fn(done),
    installUpdate: vi.fn(done),
    ...answers.app,
  };
  const updater = { getJustUpdated: async () => ({ justUpdated: false }), ...answers.updater };
  const tracking = { setToken: done, setSettings: done, setStorageSettings: done };
  const events = {
    on(channel: string, callback: (event: object, payload: unknown) => void) {
      listeners.set(channel, callback);
      return () => listeners.delete(channel);
    },
  };
  window.rivive = { auth, app, updater, tracking, events } as unknown as DesktopBridge;
  return { auth, app, send: (channel: string, payload: object) => listeners.get(channel)?.({}, payload) };
}
