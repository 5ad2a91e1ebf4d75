import { randomUUID } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { hostname, release, type } from 'node:os';
import { join } from 'node:path';
import { app } from 'electron';
import { args } from '../pages/checks';
import { onPlainRequest, onRequest } from '../pages/ipc';

export function setupAppHandlers(): void {
  onPlainRequest(
    'app:getVersion',
    args(),
    () => ({ success: true, version: app.getVersion() }),
    (error) => {
      console.error('Get app version error:', error);
      return { success: false, error: error.message, version: '1.0.0' };
    },
  );
  onRequest(
    'app:getDeviceInfo',
    args(),
    () => ({
      device_id: getDeviceId(app.getPath('userData')),
      platform: process.platform === 'win32' ? 'desktop_windows' : 'desktop_macos',
      device_model: hostname(),
      os_version: `${type()} ${release()}`,
      app_version: app.getVersion(),
    }),
    'app:getDeviceInfo error:',
  );
}

/** The server allows an account one device per platform, so the id has to survive updates. */
export function getDeviceId(folder: string): string {
  const file = join(folder, 'device-id.txt');
  const known = existsSync(file) ? readFileSync(file, 'utf8').trim() : '';
  if (known.length >= 8) return known;
  const made = randomUUID();
  try {
    writeFileSync(file, made, { mode: 0o600 });
  } catch (error) {
    console.error('app:getDeviceInfo — failed to persist device id:', error);
  }
  return made;
}
