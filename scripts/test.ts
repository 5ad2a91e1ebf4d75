/** Lint, types, unit and end-to-end tests, closed by one line that counts them all. */
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build, root } from './build';
import { prepareShell, prepareTools } from './shell';

let passed = 0;
let failed = 0;

const isWindows = process.platform === 'win32';
/** Windows starts these programs through its shell, which parts a path like `C:\Users\Ines Halvorsen` at the space. */
const asWord = (text: string): string => (isWindows ? `"${text}"` : text);

function run(command: string, ...args: string[]): boolean {
  console.log(`\n> ${command} ${args.join(' ')}`);
  const [program = '', ...rest] = [join(root, 'node_modules/.bin', command), ...args].map(asWord);
  const { status } = spawnSync(program, rest, {
    cwd: root,
    stdio: ['ignore', 'inherit', 'inherit'],
    shell: isWindows,
  });
  return status === 0;
}

function check(command: string, ...args: string[]): void {
  if (run(command, ...args)) passed++;
  else failed++;
}

function tests(...projects: string[]): void {
  const folder = mkdtempSync(join(tmpdir(), 'rivive-test-'));
  const report = join(folder, 'report.json');
  const chosen = projects.flatMap((project) => ['--project', project]);
  const ended = run(
    'vitest',
    'run',
    ...chosen,
    '--reporter=default',
    '--reporter=json',
    `--outputFile=${report}`,
  );
  try {
    const counts = JSON.parse(readFileSync(report, 'utf8'));
    passed += counts.numPassedTests;
    failed += counts.numFailedTests;
    // A file that does not even load has no test to fail.
    if (!ended && counts.numFailedTests === 0) failed++;
  } catch {
    failed++;
  }
  rmSync(folder, { recursive: true, force: true });
}

prepareShell();
prepareTools();
check('biome', 'check', '--error-on-warnings');
check('tsc');
tests('ui', 'node');
await build();
tests('e2e');

console.log(`\n${passed} passed, ${failed} failed`);
process.exitCode = failed ? 1 : 0;
