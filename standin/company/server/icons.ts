/** The service that draws the icons of projects, each in the colour that is asked for. */
import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { Hono } from 'hono';
import { ICONS } from '../demo/tasks';
import { Refusal } from './endpoints';

const folder = fileURLToPath(new URL('../demo/icons', import.meta.url));

/** The styles of one drawing share its file. */
const drawingOf = (name: string) =>
  readFileSync(`${folder}/${name.replace('-bold-duotone', '')}.svg`, 'utf8');

export const icons = new Hono().get('/:set/:file{.+\\.svg}', (c) => {
  const { set, file } = c.req.param();
  const name = file.slice(0, -'.svg'.length);
  if (!ICONS.includes(`${set}:${name}`)) throw new Refusal(404, 'There is no such icon.');
  const color = /^#[\da-f]{6}$/i.exec(c.req.query('color') ?? '')?.[0] ?? 'black';
  return c.body(drawingOf(name).replace('<svg ', `<svg color="${color}" `), 200, {
    'content-type': 'image/svg+xml',
    'cache-control': 'public, max-age=604800',
  });
});
