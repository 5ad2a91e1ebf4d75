/*
 * Checks the icon service over HTTP: listed icons are drawn, a proper colour is set and other
 * addresses are refused.
 */
import { expect, test } from 'vitest';
import { ICONS } from '../demo/tasks';
import { testCompany } from '../testing';

const server = testCompany();
const icon = (path: string) => fetch(`${server.company.icons}/${path}`);

test('every icon of the projects is drawn, in the colour that is asked for', async () => {
  for (const id of ICONS) expect((await icon(`${id.replace(':', '/')}.svg`)).status, id).toBe(200);
  const red = await icon('solar/box-bold-duotone.svg?color=%23EF4444');
  expect(red.headers.get('content-type')).toBe('image/svg+xml');
  expect(await red.text()).toContain('color="#EF4444"');
  // Anything but # and six hex digits gives black.
  expect(await (await icon('solar/box-bold-duotone.svg?color=%22%3E%3Cscript%3E')).text()).not.toContain(
    'script',
  );
  // Encoded slashes keep fetch from resolving the dots itself.
  expect((await icon('solar/..%2Fpictures%2Fowen.svg')).status).toBe(404);
});
