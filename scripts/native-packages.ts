import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

interface Locked {
  version: string;
  dev?: boolean;
  os?: string[];
  cpu?: string[];
}

const PROCESSORS = ['x64', 'arm64'];

/** The shipped packages for macOS on any processor that are not installed, as npm names them. */
export function missingForMac(root: string): string[] {
  const { packages } = JSON.parse(readFileSync(join(root, 'package-lock.json'), 'utf8'));
  return Object.entries<Locked>(packages)
    .filter(([path, { dev, os, cpu }]) => {
      const isWanted = !dev && os?.includes('darwin') && cpu?.some((name) => PROCESSORS.includes(name));
      return isWanted && !existsSync(join(root, path));
    })
    .map(([path, { version }]) => `${path.replace(/.*node_modules\//, '')}@${version}`);
}

/** npm installs the native packages of this machine's processor only. */
export function installForMac(root: string): void {
  const missing = missingForMac(root);
  if (missing.length === 0) return;
  console.log(`Installing ${missing.join(', ')} …`);
  // Without force, npm refuses packages for another processor.
  const args = ['install', '--no-save', '--force', '--ignore-scripts', '--loglevel=error', ...missing];
  const { status } = spawnSync('npm', args, { cwd: root, stdio: 'inherit' });
  if (status !== 0) throw new Error('The native packages for the other processor could not be installed');
}
