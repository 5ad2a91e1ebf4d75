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

/** Finds Electron's program without its package, which would download it. */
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

/** How to start the application in a folder: in Electron, or else on the stand-in. Both take Chromium's switches. */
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
