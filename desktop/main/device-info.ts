/*
 * Tells pages the application's version and describes the device. The device id comes from a text
 * file in the user data folder: getDeviceId hands keptText a maker for a new id and the pattern
 * that a stored one has to match.
 */
import { randomUUID } from 'node:crypto';
import { hostname, release, type } from 'node:os';
import { join } from 'node:path';
import { app } from 'electron';
import { args } from '../pages/checks';
import { onPlainRequest, onRequest } from '../pages/ipc';
import { keptText } from '../utils/kept-text';

export function setupAppHandlers(): void {
  onPlainRequest(
    'app:getVersion',
    args(),
    () => ({ success: true, version: app.getVersion() }),
    (error) => {
      console.error('Get app version error:', error);
      // Even the failure carries a version, so a page can read that field either way.
      return { success: false, error: error.message, version: '1.0.0' };
    },
  );
  // Every platform other than Windows is reported as macOS.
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
export const getDeviceId = (folder: string): string =>
  keptText(
    join(folder, 'device-id.txt'),
    randomUUID,
    'app:getDeviceInfo — failed to persist device id:',
    /^[^\0]{8,}$/,
  );
