import { execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Readable } from 'node:stream';

/** The keyboard and the mouse of the one who sits here stay theirs. */
const SETTINGS = `
  Section "ServerFlags"
    Option "AutoAddDevices" "false"
  EndSection
  Section "Device"
    Identifier "card"
    Driver "dummy"
    VideoRam 256000
  EndSection
  Section "Screen"
    Identifier "screen"
    Device "card"
    DefaultDepth 24
  EndSection`;

export const CHROMIUM = '/usr/lib/chromium/chromium';
const DESK = [CHROMIUM, ...['openbox', 'xdotool', 'xprintidle'].map((name) => `/usr/bin/${name}`)];

/** Only Linux has a screen that is not there, and only where its driver is installed. */
export const canStartDisplay = (): boolean => existsSync('/usr/lib/xorg/modules/drivers/dummy_drv.so');

/** Whether a person can be played on it, with a window manager, a browser, and hands. */
export const canWorkOnDisplay = (): boolean => canStartDisplay() && DESK.every(existsSync);

/**
 * Starts a screen that nobody sees, with a display at each place: its size and its upper left corner, as
 * `1920x1080+0+0`. What runs with `DISPLAY` set to the answered `name` shows itself there.
 */
export async function startDisplay(...places: string[]) {
  const folder = mkdtempSync(join(tmpdir(), 'rivive-display-'));
  const settings = join(folder, 'xorg.conf');
  const log = join(folder, 'log');
  writeFileSync(settings, SETTINGS);
  const options = ['-config', settings, '-logfile', log, '-nolisten', 'tcp', '-sharevts', '-novtswitch'];
  // It picks a free number and writes it to its third descriptor, and stays when its last window has gone.
  const server = spawn('Xorg', [...options, '-noreset', '-displayfd', '3'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  });
  const ended = once(server, 'exit').then(() => {
    throw new Error(`The screen did not start:\n${readFileSync(log, 'utf8')}`);
  });
  const [number] = await Promise.race([once(server.stdio[3] as Readable, 'data'), ended]);
  ended.catch(() => {});
  const name = `:${String(number).trim()}`;
  arrange(name, places);

  return {
    name,
    async stop(): Promise<void> {
      server.kill();
      await ended.catch(() => {});
      rmSync(folder, { recursive: true });
    },
  };
}

function arrange(name: string, places: string[]): void {
  const xrandr = (...args: (string | number)[]) => execFileSync('xrandr', ['-d', name, ...args.map(String)]);
  const outputs = places.flatMap((place, index) => {
    const [width = 0, height = 0, left, top] = place.split(/[x+]/).map(Number);
    const output = `DUMMY${index}`;
    const timing = (size: number) => [size, size + 8, size + 16, size + 24];
    const megahertz = ((width + 24) * (height + 24) * 60) / 1_000_000;
    xrandr('--newmode', place, megahertz, ...timing(width), ...timing(height));
    xrandr('--addmode', output, place);
    return ['--output', output, '--mode', place, '--pos', `${left}x${top}`];
  });
  xrandr(...outputs);
}
