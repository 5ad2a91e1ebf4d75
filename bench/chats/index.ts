import { fileURLToPath } from 'node:url';
import { chromium } from 'playwright-core';
import { build } from 'vite';
import { findChromium } from '../../standin/electron/chromium/find';
import { median, type Row } from '../row';
import { opening } from './opening';

const ROUNDS = 20;
/** Until then the page compiles what it runs. */
const WARM_UP = 5;

/** The module with everything it needs, as one script. */
async function bundle(): Promise<string> {
  const entry = fileURLToPath(new URL('events.ts', import.meta.url));
  const built = await build({
    configFile: false,
    logLevel: 'error',
    build: { write: false, lib: { entry, formats: ['iife'], name: 'bench' } },
    define: { 'process.env.NODE_ENV': '"production"' },
  });
  const [output] = [built].flat();
  if (!output || !('output' in output)) throw new Error('The benchmark was not built');
  return output.output[0].code;
}

/** What 10,000 messages cost that arrive in 200 chats, and what the open one waits for. */
export async function chats(): Promise<Row[]> {
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage();
  // A page of nowhere has no storage.
  await page.route('http://bench/', (route) => route.fulfill({ contentType: 'text/html', body: '' }));
  await page.goto('http://bench/');
  await page.addScriptTag({ content: await bundle() });
  const rounds: { maps: number; store: number }[] = [];
  for (let round = 0; round < ROUNDS; round++) rounds.push(await page.evaluate('measureChats()'));
  await browser.close();
  const warm = rounds.slice(WARM_UP);
  return [
    {
      name: '10,000 messages into the chats / into plain maps',
      value: median(warm.map(({ store }) => store)) / median(warm.map(({ maps }) => maps)),
      limit: 2,
    },
    ...(await opening()),
  ];
}
