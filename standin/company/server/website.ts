/** The pages of the website to which the settings lead. The demo company takes nobody new, and they say so. */
import { Hono } from 'hono';

const page = (title: string) => `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <title>${title}</title>
  <style>
    body { font: 14px/20px system-ui, sans-serif; color: #1c1c1c; display: grid; place-content: center; height: 95vh; text-align: center }
    h1 { font-size: 20px; margin: 0 0 8px }
    p { margin: 0; color: #585858 }
  </style>
  <h1>${title}</h1>
  <p>This is where the website would go on. The demo company takes nobody new.</p>
</html>`;

export const website = new Hono()
  .get('/new-workspace', (c) => c.html(page('Create a workspace')))
  .get('/join', (c) => c.html(page('Try Rivive with your team')));
