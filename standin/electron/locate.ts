import { existsSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { isHeadless } from './chromium/find';

export interface ShellCommand {
  program: string;
  args: string[];
  /** Electron itself, not its stand-in. */
  isElectron: boolean;
}

/** On Linux, Electron does not start without a display; elsewhere there always is one. */
export const canUseElectron = (): boolean => !(isHeadless && process.platform === 'linux');

/** Electron's program, if it is here and can be used. Asking the package itself for it would start a download. */
export function findElectron(): string | undefined {
  if (!canUseElectron()) return undefined;
  const folder = dirname(createRequire(import.meta.url).resolve('electron/package.json'));
  const note = join(folder, 'path.txt');
  if (!existsSync(note)) return undefined;
  const program = join(
    process.env.ELECTRON_OVERRIDE_DIST_PATH ?? join(folder, 'dist'),
    readFileSync(note, 'utf8').trim(),
  );
  return existsSync(program) ? program : undefined;
}

/**
 * How to start an application, given the folder of its package: in Electron, or on Chromium where Electron's program is
 * missing. The switches are Chromium's own, such as `--remote-debugging-port=0`, and mean the same in both.
 */
export function shellCommand(application: string, switches: string[] = []): ShellCommand {
  const program = findElectron();
  if (program) {
    // As root on Linux it starts only without its sandbox.
    const sandbox = process.getuid?.() === 0 ? ['--no-sandbox'] : [];
    return { program, args: [application, ...sandbox, ...switches], isElectron: true };
  }
  const { main } = JSON.parse(readFileSync(join(application, 'package.json'), 'utf8'));
  const hook = new URL('register.mjs', import.meta.url).href;
  return {
    program: process.execPath,
    args: ['--import', hook, join(application, main), ...switches],
    isElectron: false,
  };
}
