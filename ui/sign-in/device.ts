import type { DesktopBridge } from '../../bridge';
import { desktop } from '../core/desktop';
import { OF_DEVICE } from '../core/storage/keys';
import { local } from '../core/storage/local';
import { readCookie, writeCookie } from './cookies';

/** Names the device in every sign-in request; the server keeps one signed-in device for each platform. */
export interface DeviceInfo {
  platform: 'desktop_windows' | 'desktop_macos' | 'web';
  device_id?: string;
  device_model?: string;
  os_version?: string;
  app_version?: string;
}

/** A browser's own id, kept under one name both in local storage and in a cookie. */
const DEVICE_ID_KEY = OF_DEVICE.deviceId;
const DEVICE_ID_COOKIE_DAYS = 5 * 365;
const DEVICE_SESSION_STORAGE_KEY = 'rivive_device_session_id';

/** Never fails: what cannot be learned is left out. */
export async function collectDeviceInfo(): Promise<DeviceInfo> {
  const bridge = desktop();
  if (bridge) return desktopDevice(bridge);
  return { platform: 'web', device_id: browserDeviceId(), ...detectBrowserDevice(navigator.userAgent) };
}

async function desktopDevice(bridge: DesktopBridge): Promise<DeviceInfo> {
  try {
    const answer = await bridge.app.getDeviceInfo();
    if (answer.success) {
      const { platform, device_id, device_model, os_version, app_version } = answer;
      return {
        platform: platform === 'desktop_windows' ? platform : 'desktop_macos',
        device_id,
        device_model,
        os_version,
        app_version,
      };
    }
    console.warn('[AUTH] The device could not be identified:', answer.error);
  } catch (error) {
    console.warn('[AUTH] The device could not be identified:', error);
  }
  return { platform: /win/i.test(navigator.platform) ? 'desktop_windows' : 'desktop_macos' };
}

/** Either copy of the id brings the other one back. */
function browserDeviceId(): string {
  const stored = local.get(DEVICE_ID_KEY);
  const cookie = readCookie(DEVICE_ID_KEY);
  const id = stored || cookie || newDeviceId();
  if (stored !== id) local.set(DEVICE_ID_KEY, id);
  if (cookie !== id) writeCookie(DEVICE_ID_KEY, id, DEVICE_ID_COOKIE_DAYS);
  return id;
}

/** Pages that did not come over https have no `randomUUID`. */
export function newDeviceId(): string {
  const random = () => Math.random().toString(36).slice(2);
  return globalThis.crypto?.randomUUID?.() ?? `web-${Date.now()}-${random()}-${random()}`;
}

const BROWSERS = [
  ['Edg/', 'Edge'],
  ['OPR/', 'Opera'],
  ['Chrome/', 'Chrome'],
  ['Firefox/', 'Firefox'],
  ['Safari/', 'Safari'],
] as const;

const SYSTEMS: [RegExp, name: string][] = [
  [/Windows NT 10/, 'Windows 10/11'],
  [/Windows/, 'Windows'],
  [/Mac OS X ([\d_]+)/, 'macOS'],
  [/Android ([\d.]+)/, 'Android'],
  [/iPhone OS ([\d_]+)/, 'iOS'],
  [/Linux/, 'Linux'],
];

export function detectBrowserDevice(userAgent: string): { device_model: string; os_version: string } {
  const browser = BROWSERS.find(([sign]) => userAgent.includes(sign));
  let system = 'Unknown OS';
  for (const [pattern, name] of SYSTEMS) {
    const match = pattern.exec(userAgent);
    if (!match) continue;
    system = match[1] ? `${name} ${match[1].replaceAll('_', '.')}` : name;
    break;
  }
  return { device_model: browser?.[1] ?? 'Browser', os_version: system };
}

export function saveDeviceSessionId(id: number | string | null | undefined): void {
  if (id != null) local.set(DEVICE_SESSION_STORAGE_KEY, String(id));
}

/** The server's number for this device's sign-in; it tells a call answered here from one answered elsewhere. */
export function getDeviceSessionId(): number | undefined {
  const stored = local.get(DEVICE_SESSION_STORAGE_KEY);
  const id = Number(stored);
  return stored && Number.isFinite(id) ? id : undefined;
}
