/** Brings what shows the application's windows: Electron's program, else Chromium for the stand-in. */
import { type SpawnSyncOptions, spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { findChromium, isHeadless } from '../standin/electron/chromium/find';
import { canUseElectron, findElectron } from '../standin/electron/locate';
import { root } from './build';

const CHROMIUM = isHeadless ? ['chromium-headless-shell'] : ['chromium', 'xprintidle'];
/** Chromium has no emoji font of its own. */
const EMOJI = { name: 'fonts-noto-color-emoji', file: '/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf' };
/** What tests and measurements work with besides, by package, each with a file that it brings. */
const TOOLS = {
  'xserver-xorg-core': '/usr/bin/Xorg',
  'xserver-xorg-video-dummy': '/usr/lib/xorg/modules/drivers/dummy_drv.so',
  'x11-xserver-utils': '/usr/bin/xrandr',
  openbox: '/usr/bin/openbox',
  xdotool: '/usr/bin/xdotool',
  xprintidle: '/usr/bin/xprintidle',
  chromium: '/usr/lib/chromium/chromium',
  ffmpeg: '/usr/bin/ffmpeg',
};

export function prepareShell(): void {
  if (findElectron()) return;
  if (canUseElectron() && fetchElectron()) return;
  const missing = findChromium() ? [] : [...CHROMIUM];
  if (!existsSync(EMOJI.file)) missing.push(EMOJI.name);
  if (missing.length > 0) install(missing);
  if (findChromium()) return;
  console.error(
    'Nothing here can show a window. Install Chromium (on Debian: apt-get install chromium), or name its program in the setting CHROMIUM.',
  );
  process.exit(1);
}

/** The electron package brings its own installer, which checks what it downloads. */
function fetchElectron(): boolean {
  console.error('Fetching Electron …');
  const installer = join(root, 'node_modules/electron/install.js');
  const { stderr, error } = spawnSync(process.execPath, [installer], {
    encoding: 'utf8',
    stdio: ['ignore', 'ignore', 'pipe'],
  });
  if (findElectron()) return true;
  const reason = error?.message ?? stderr.replace(/^ +at .*$/gm, '').trim();
  console.error(`${reason || 'The download ended without Electron.'}`);
  console.error('The windows are shown in Chromium instead.');
  return false;
}

/** Tools for tests with a screen of their own, a browser and videos. Tests that miss theirs are skipped. */
export function prepareTools(): void {
  const missing = Object.entries(TOOLS).flatMap(([name, file]) => (existsSync(file) ? [] : [name]));
  if (missing.length > 0) install(missing);
}

/** Packages can be installed only by root on Debian. */
function install(packages: string[]): void {
  if (!existsSync('/etc/debian_version') || process.getuid?.() !== 0) return;
  console.error(`Installing ${packages.join(' and ')} …`);
  const options: SpawnSyncOptions = {
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    // Standard output belongs to the script that asks.
    stdio: ['ignore', 'ignore', process.stderr],
  };
  spawnSync('apt-get', ['update'], options);
  spawnSync('apt-get', ['install', '-y', '--no-install-recommends', ...packages], options);
}
