/*
 * Starts a company with a tiny built interface in a temporary folder and reads it as a browser
 * would. The folder has to be filled before the company serves it, and is removed once the company
 * has stopped.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Company, startCompany } from '../index';

const folder = mkdtempSync(join(tmpdir(), 'rivive-interface-'));
let company: Company;

beforeAll(async () => {
  writeFileSync(
    join(folder, 'index.html'),
    '<html><head><meta charset="utf-8"><meta name="rivive:servers" content=""></head></html>',
  );
  writeFileSync(join(folder, 'main.js'), 'start()');
  company = await startCompany({ interfaceFolder: folder });
});
afterAll(async () => {
  await company.stop();
  rmSync(folder, { recursive: true });
});

test('every route opens the page, which finds its files and servers; files and the API keep their addresses', async () => {
  const get = (path: string) => fetch(company.url + path);
  // The last address ends in what looks like an extension, .5, but no such file exists, so it gets
  // the page too.
  for (const path of ['/', '/projects/41/board', '/index.html', '/notes/1.5']) {
    const html = await (await get(path)).text();
    expect(html).toMatch(/^<html><head><base href="\/">/);
    // Quotes inside the attribute are written as &quot;, so the match runs to the real closing
    // quote.
    const servers = /content="({[^"]*})"/.exec(html)?.[1]?.replaceAll('&quot;', '"');
    expect(JSON.parse(servers ?? '')).toEqual({
      api: company.url,
      realtime: company.realtime,
      icons: company.icons,
    });
  }
  expect(await (await get('/main.js')).text()).toBe('start()');
  expect((await get('/api/v1/employee/nothing')).status).toBe(404);
});
