/*
 * Checks which addresses leave the application and by which way: a new tab in a browser, or
 * `openExternal` of the bridge on the desktop. Each address is clicked first without a bridge and
 * then with one. A link to a task goes to the router instead.
 */
import { fireEvent, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import type { DesktopBridge } from '../../../bridge';
import { servers } from '../config';
import { openClickedLink, openLink } from './links';
import { setRouter } from './navigation';

// The body and `window` outlive a test: a bridge left behind would send the next address to
// `openExternal` where a tab is expected.
afterEach(() => {
  document.body.onclick = null;
  vi.restoreAllMocks();
  delete window.rivive;
});

// The last two are no whole addresses, so `URL.canParse` refuses them; the three before them parse
// and fail at the list of protocols.
it.each([
  ['https://tarnfield.com/a?b=c#d', true],
  ['http://10.0.0.4:8080/', true],
  ['mailto:ines.halvorsen@tarnfield.com', true],
  ['javascript:alert(1)', false],
  ['file:///etc/passwd', false],
  ['vbscript:x', false],
  ['#/tasks', false],
  ['tarnfield.com', false],
])('opens %s outside the application: %s', (address, opened) => {
  const openTab = vi.spyOn(window, 'open').mockReturnValue(null);
  const openExternal = vi.fn(async () => ({ success: true }));
  document.body.innerHTML = `<p><a href="${address}"><b>it</b></a></p>`;
  document.body.onclick = openClickedLink;

  // Returns false when the page was kept from following the link itself.
  expect(fireEvent.click(screen.getByText('it'))).toBe(false);
  expect(openTab.mock.calls).toEqual(opened ? [[address, '_blank', 'noopener,noreferrer']] : []);

  window.rivive = { shell: { openExternal } } as unknown as DesktopBridge;
  fireEvent.click(screen.getByText('it'));
  expect(openExternal.mock.calls).toEqual(opened ? [[address]] : []);
  expect(openTab).toHaveBeenCalledTimes(opened ? 1 : 0);
});

it('shows the task of a link that colleagues send each other in this window', async () => {
  const openTab = vi.spyOn(window, 'open').mockReturnValue(null);
  const navigate = vi.fn();
  setRouter({ navigate });
  await openLink(`${servers.api}/tasks?taskId=118`);
  expect(navigate).toHaveBeenCalledWith('/tasks?taskId=118', undefined);
  // The same path and query, but of another origin, make no task of this application.
  await openLink('https://tarnfield.com/tasks?taskId=118');
  expect(openTab).toHaveBeenCalledOnce();
});
