/** Opens the application with a local company server and its demo company. `--dev`: with hot reload. */
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { startCompany } from '../standin/company';
import { shellCommand } from '../standin/electron/locate';
import { build, buildDesktop, root } from './build';
import { prepareShell } from './shell';

const isDevelopment = process.argv.includes('--dev');
const isForScripts = process.env.RIVIVE_HEADLESS === '1';

prepareShell();
const [company] = await Promise.all([startCompany(), isDevelopment ? buildDesktop() : build()]);
const servers = {
  RIVIVE_API_HOST: company.url,
  RIVIVE_REALTIME_HOST: company.realtime,
  RIVIVE_ICON_SERVICE: company.icons,
};
// A real service may be named instead, since the company's own one knows its own voice notes only.
const speech = { RIVIVE_SPEECH_HOST: company.url, RIVIVE_SPEECH_KEY: 'local' };
const pages = isDevelopment ? await servePages() : undefined;

const { program, args, isElectron } = shellCommand(root, isForScripts ? ['--remote-debugging-port=0'] : []);
const application = spawn(program, args, {
  env: { ...speech, ...process.env, ...servers, ...(isDevelopment && { RIVIVE_DEV: '1' }) },
  // Standard output carries the one line that scripts read. The channel tells the stand-in shell when this script is gone.
  stdio: ['ignore', isForScripts ? process.stderr : 'inherit', 'pipe', 'ipc'],
});
application.stderr?.pipe(process.stderr);

function end(): void {
  application.kill();
  // The window refuses to close while its employee is checked in, but ending this script ends the application.
  setTimeout(() => application.kill('SIGKILL'), 5000).unref();
}
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, end);

if (isForScripts) void announce(application);
else introduce();

const [code] = await once(application, 'exit');
await Promise.all([company.stop(), pages?.close()]);
process.exit(code ?? 0);

/** The development server gives a plain browser the same addresses as the application. */
async function servePages() {
  Object.assign(process.env, servers);
  const { createServer } = await import('vite');
  return (await createServer({ configFile: `${root}/vite.config.ts`, logLevel: 'warn' })).listen();
}

function introduce(): void {
  const [first] = company.accounts;
  console.log(`\nSign in as  ${first?.email}\nPassword    ${first?.password}\n`);
  console.log(`The company's server: ${company.url}/_/`);
  if (isDevelopment) console.log('The same pages in a browser: http://127.0.0.1:5500');
  if (!isElectron && !process.env.DISPLAY)
    console.log('There is no display here, so nobody sees the windows.');
}

async function announce({ stderr }: ChildProcess): Promise<void> {
  const { signInIsReady } = await import('./sign-in-ready');
  const devtools = await signInIsReady(stderr);
  const ready = { event: 'ready', api: company.url, devtools, accounts: company.accounts };
  console.log(JSON.stringify(ready));
}
