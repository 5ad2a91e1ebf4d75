/** `node scripts/run.mjs <script> […arguments]`: brings the node packages up to date, then runs scripts/<script>.ts. */
import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

if (process.env.npm_lifecycle_event) {
  // npm starts this through a shell, which keeps a signal to itself and is gone.
  const parent = process.ppid;
  const watch = setInterval(() => {
    if (process.ppid === parent) return;
    clearInterval(watch);
    process.kill(process.pid, 'SIGTERM');
  }, 200);
  watch.unref();
}

const root = fileURLToPath(new URL('..', import.meta.url));
const stamp = `${root}/node_modules/.rivive-lock`;
const lock = () =>
  createHash('sha256')
    .update(readFileSync(`${root}/package-lock.json`))
    .digest('hex');

if (!existsSync(stamp) || readFileSync(stamp, 'utf8') !== lock()) {
  console.error('Installing the node packages …');
  // Standard output belongs to the script's own lines.
  const install = spawn('npm', ['install', '--loglevel=error'], {
    cwd: root,
    stdio: ['ignore', process.stderr, process.stderr],
    shell: process.platform === 'win32',
  });
  const end = (signal) => {
    // Asked to end, npm works on for a minute, and the next start would run into it.
    install.kill('SIGKILL');
    // The next install would take a half-installed package for a complete one.
    rmSync(`${root}/node_modules`, { recursive: true, force: true, maxRetries: 5 });
    process.kill(process.pid, signal);
  };
  const signals = ['SIGHUP', 'SIGINT', 'SIGTERM'];
  for (const signal of signals) process.once(signal, end);
  const [status] = await once(install, 'exit');
  for (const signal of signals) process.off(signal, end);
  if (status !== 0) {
    console.error('The node packages could not be installed. Is there a network?');
    process.exit(1);
  }
  writeFileSync(stamp, lock());
}

const [script, ...args] = process.argv.slice(2);
// Tests and measurements show no windows on the display of the person who runs them.
if (script === 'test' || script === 'bench') process.env.RIVIVE_HEADLESS = '1';
const { register } = await import('tsx/esm/api');
register();
process.argv.splice(2, process.argv.length, ...args);
await import(`./${script}.ts`);
