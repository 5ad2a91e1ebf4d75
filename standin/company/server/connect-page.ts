/** What Zoom and Google ask an employee in the browser before their account may be used. */
import { Hono } from 'hono';
import { connect, SERVICES } from '../api/connections';
import type { Office } from './employee-api';
import { Refusal } from './endpoints';
import { page } from './website';

/**
 * The form names no action, so the browser posts to the address it is on, and the code in the path
 * reaches the second handler.
 */
export const connectPage = (office: Office) =>
  new Hono()
    .get('/connect/:code', (c) => {
      // Only looks the code up: connecting is left to the post, so opening the page grants
      // nothing.
      const asked = office.records.permissions.get(c.req.param('code'));
      if (!asked) throw new Refusal(404, 'This link was used or has never been one.');
      const name = SERVICES[asked.service];
      return c.html(
        page(
          `Let Rivive use your ${name} account?`,
          `<p>It will plan your meetings there.</p><form method="post"><button style="margin-top: 16px">Allow</button></form>`,
        ),
      );
    })
    .post('/connect/:code', (c) => {
      // `connect` returns the key of the service, which gives the name to show.
      const name = SERVICES[connect(office.records, c.req.param('code'))];
      return c.html(page(`${name} is connected`, '<p>You can close this page and return to Rivive.</p>'));
    });
