import { afterEach, expect, it } from 'vitest';
import { mockDesktop } from '../core/mock-desktop';
import { readCookie, writeCookie } from './cookies';
import { collectDeviceInfo, detectBrowserDevice, getDeviceSessionId, saveDeviceSessionId } from './device';

const ID = 'zededu_divave_da';

afterEach(() => {
  delete window.rivive;
  localStorage.clear();
  writeCookie(ID, '', -1);
});

it.each([
  ['Mozilla/5.0 (Windows NT 10.0; Win64) Chrome/142.0 Safari/537.36 Edg/142.0', 'Edge', 'Windows 10/11'],
  ['Mozilla/5.0 (Windows NT 6.1) Chrome/99.0 Safari/537.36 OPR/85.0', 'Opera', 'Windows'],
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) Version/17 Safari/605', 'Safari', 'macOS 10.15.7'],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) Safari/604', 'Safari', 'iOS 17.4'],
  ['Mozilla/5.0 (Linux; Android 14; Pixel 8) Chrome/142.0 Safari/537', 'Chrome', 'Android 14'],
  ['Mozilla/5.0 (X11; Linux x86_64; rv:140.0) Firefox/140.0', 'Firefox', 'Linux'],
  ['curl/8', 'Browser', 'Unknown OS'],
])('reads %s', (agent, device_model, os_version) => {
  expect(detectBrowserDevice(agent)).toEqual({ device_model, os_version });
});

it('keeps a browser’s id as long as one of its two copies lives', async () => {
  const { device_id: id } = await collectDeviceInfo();
  expect([localStorage.getItem(ID), readCookie(ID)]).toEqual([id, id]);
  localStorage.clear();
  expect((await collectDeviceInfo()).device_id).toBe(id);
  writeCookie(ID, '', -1);
  expect((await collectDeviceInfo()).device_id).toBe(id);
  expect([localStorage.getItem(ID), readCookie(ID)]).toEqual([id, id]);
});

it('asks the desktop process, and goes on without an id when it does not know', async () => {
  mockDesktop();
  expect(await collectDeviceInfo()).toMatchObject({ platform: 'desktop_windows', device_id: 'd-1' });
  mockDesktop({ app: { getDeviceInfo: async () => ({ success: false, error: 'no' }) } });
  expect(await collectDeviceInfo()).toEqual({ platform: 'desktop_macos' });
});

it('remembers the server’s number for this sign-in, zero included', () => {
  saveDeviceSessionId(0);
  saveDeviceSessionId(undefined);
  expect(getDeviceSessionId()).toBe(0);
});
