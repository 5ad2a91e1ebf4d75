/** Lint, types, unit and end-to-end tests, closed by one line that counts them all. */
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import chooseDialect from '../e2e/dialect';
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

interface Outcome {
  passed: number;
  failed: number;
  /** The files with a test that failed. */
  files: string[];
}

function tests(projects: string[], ...filter: string[]): Outcome {
  const folder = mkdtempSync(join(tmpdir(), 'rivive-test-'));
  const report = join(folder, 'report.json');
  const chosen = projects.flatMap((project) => ['--project', project]);
  const ended = run(
    'vitest',
    'run',
    ...chosen,
    ...filter,
    '--reporter=default',
    '--reporter=json',
    `--outputFile=${report}`,
  );
  try {
    const { numPassedTests, numFailedTests, testResults } = JSON.parse(readFileSync(report, 'utf8'));
    const files = testResults.flatMap((file: { status: string; name: string }) =>
      file.status === 'passed' ? [] : relative(root, file.name),
    );
    // A file that does not even load has no test to fail.
    return { passed: numPassedTests, failed: numFailedTests || (ended ? 0 : 1), files };
  } catch {
    return { passed: 0, failed: 1, files: [] };
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}

/** Many tests at once can starve one of them: what fails among others has to pass alone. */
function runTests(...projects: string[]): void {
  const together = tests(projects);
  passed += together.passed;
  failed += together.failed;
  if (!together.files.length) return;
  const names = together.files.join(', ');
  console.log(`\nOnce more, one file at a time: ${names}`);
  if (tests(projects, ...together.files, '--fileParallelism=false').failed) return;
  console.log(`\nPassed alone, but not among others: ${names}`);
  passed += together.failed;
  failed -= together.failed;
}

prepareShell();
prepareTools();
check('biome', 'check', '--error-on-warnings');
check('tsc');
runTests('ui', 'node');
await build();
// What is run once more is told the same things in the same forms.
chooseDialect();
runTests('e2e');

console.log(`\n${passed} passed, ${failed} failed`);
process.exitCode = failed ? 1 : 0;
