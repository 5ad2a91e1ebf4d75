/**
 * What the company's host gives to everybody: the pages to which the settings lead (the demo company takes nobody new,
 * and they say so) and the pictures of pages that are linked to in chats.
 */
import { Hono } from 'hono';
import { drawnFile } from '../demo/chats/files';
import { linkedPages } from '../demo/links';
import { Refusal } from './endpoints';

const linkedPictures = Object.values(linkedPages).map(({ picture }) => picture);

const TAKES_NOBODY = '<p>This is where the website would go on. The demo company takes nobody new.</p>';

export const page = (title: string, content = TAKES_NOBODY) => `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <title>${title}</title>
  <style>
    body { font: 14px/20px system-ui, sans-serif; color: #1c1c1c; display: grid; place-content: center; height: 95vh; text-align: center }
    h1 { font-size: 20px; margin: 0 0 8px }
    p { margin: 0; color: #585858 }
  </style>
  <h1>${title}</h1>
  ${content}
</html>`;

export const website = new Hono()
  .get('/new-workspace', (c) => c.html(page('Create a workspace')))
  .get('/linked/:name', (c) => {
    const name = c.req.param('name');
    if (!linkedPictures.includes(name)) throw new Refusal(404, 'There is no such picture.');
    return c.body(drawnFile(name), 200, { 'content-type': 'image/svg+xml' });
  })
  .get('/join', (c) => c.html(page('Try Rivive with your team')));
