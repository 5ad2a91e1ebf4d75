import { spawnSync } from 'node:child_process';
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { delimiter, dirname, join } from 'node:path';
import { Arch, build, Platform } from 'electron-builder';
import { expect, onTestFinished, test, vi } from 'vitest';
import { missingForMac } from './native-packages';
import { packaging } from './packaging';

const require = createRequire(import.meta.url);

test('the packaging tool accepts the configuration, and the files that it names are there', async () => {
  const { validateConfiguration } = require('app-builder-lib/out/util/config/config');
  for (const release of [
    { updateFeed: 'https://updates.example.com/rivive', publisher: 'Rivive' },
    undefined,
  ]) {
    const config = packaging(release);
    await expect(validateConfiguration(config, { isEnabled: false })).resolves.toBeUndefined();
    for (const file of [config.mac?.entitlements, 'public/assets', 'build'])
      expect(existsSync(`${file}`)).toBe(true);
  }
});

test('only what the desktop process loads is packed as a package: all else is in the bundles', () => {
  const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8'));
  const sources = readdirSync('desktop', { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!\.test)\.ts$/.test(file))
    .map((file) => readFileSync(join('desktop', file), 'utf8'));
  const isLoaded = (name: string) => sources.some((text) => text.includes(`'${name}'`));
  expect(Object.keys(dependencies).filter((name) => !isLoaded(name))).toEqual([]);
});

const FUSES = `dL7pKGdnNz796PbbjQWNKmHXBZaB9tsX\x01\x08${'1'.repeat(8)}`;
const PLIST =
  '<plist version="1.0"><dict><key>CFBundleExecutable</key><string>Electron</string></dict></plist>';

/** Writes files by their paths below a folder. */
function write(folder: string, files: Record<string, string>): void {
  for (const [path, content] of Object.entries(files)) {
    mkdirSync(dirname(join(folder, path)), { recursive: true });
    writeFileSync(join(folder, path), content, { mode: 0o755 });
  }
}

const nativePackage = (name: string) => ({
  [`node_modules/${name}/package.json`]: JSON.stringify({ name, version: '1.0.0' }),
  [`node_modules/${name}/screen.node`]: name,
});

test.skipIf(process.platform === 'win32')(
  'on macOS each processor gets its own native files, on the disk, in an application that is signed anew',
  async () => {
    const folder = mkdtempSync(join(tmpdir(), 'packaging-'));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    const contents = 'electron/Electron.app/Contents';
    const optionalDependencies = { 'screen-darwin-arm64': '1.0.0', 'screen-darwin-x64': '1.0.0' };
    const screen = { name: 'screen', version: '1.0.0', optionalDependencies };
    const project = { name: 'rivive', version: '1.0.0', main: 'dist/desktop/main.js' };
    const locked = (cpu: string) => ({ version: '1.0.0', os: ['darwin'], cpu: [cpu], optional: true });
    write(folder, {
      [`${contents}/Info.plist`]: PLIST,
      [`${contents}/MacOS/Electron`]: '',
      [`${contents}/Frameworks/Electron Framework.framework/Electron Framework`]: FUSES,
      [`${contents}/Frameworks/Electron Helper.app/Contents/Info.plist`]: PLIST,
      [`${contents}/Frameworks/Electron Helper.app/Contents/MacOS/Electron Helper`]: '',
      'bin/codesign': `#!/bin/sh\nfor last; do :; done\necho "$last" >> ${folder}/signed\n`,
      'project/package.json': JSON.stringify({ ...project, dependencies: { screen: '1.0.0' } }),
      'project/package-lock.json': JSON.stringify({
        lockfileVersion: 3,
        packages: {
          '': project,
          'node_modules/screen-darwin-arm64': locked('arm64'),
          'node_modules/screen-darwin-x64': locked('x64'),
        },
      }),
      'project/dist/desktop/main.js': 'start();',
      'project/dist/licences.txt': '',
      'project/node_modules/screen/package.json': JSON.stringify(screen),
    });
    const root = join(folder, 'project');
    cpSync('build', join(root, 'build'), { recursive: true });
    write(root, nativePackage('screen-darwin-arm64'));
    expect(missingForMac(root)).toEqual(['screen-darwin-x64@1.0.0']);
    write(root, nativePackage('screen-darwin-x64'));

    vi.stubEnv('PATH', `${join(folder, 'bin')}${delimiter}${process.env.PATH}`);
    await build({
      projectDir: root,
      targets: Platform.MAC.createTarget('dir', Arch.x64, Arch.arm64),
      config: { ...packaging(), electronVersion: '45.8.2', electronDist: join(folder, 'electron') },
      publish: 'never',
    });

    const apps = ['mac', 'mac-arm64'].map((name) => join(root, 'release/trial', name, 'Rivive.app'));
    const natives = apps.map((app) => {
      const found = spawnSync('find', [join(app, 'Contents/Resources'), '-name', '*.node'], {
        encoding: 'utf8',
      });
      return found.stdout
        .trim()
        .split('\n')
        .map((file) => readFileSync(file, 'utf8'));
    });
    expect(natives).toEqual([['screen-darwin-x64'], ['screen-darwin-arm64']]);
    expect(readFileSync(join(folder, 'signed'), 'utf8').trim().split('\n')).toEqual(apps);
  },
);
