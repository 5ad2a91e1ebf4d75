/*
 * Checks which address an icon is fetched from and when a plain glyph stands in for it. The base
 * address sits on the shared `servers` object, so it is set before a test and cleared after it, or
 * it would leak into the next one.
 */
import { fireEvent, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { servers } from '../../core/config';
import { ProjectIcon } from './ProjectIcon';

beforeEach(() => {
  vi.stubGlobal('fetch', async () => Response.json({ data: {} }));
  servers.icons = 'https://icons.test/v1';
});
afterEach(() => {
  vi.unstubAllGlobals();
  servers.icons = undefined;
});

const address = (page: HTMLElement) => page.querySelector('img')?.getAttribute('src');

test('an icon comes from the icon service in its colour, whatever stands in its name', () => {
  const { container, rerender } = render(<ProjectIcon icon={{ name: 'solar:box', color: '#EF4444' }} />);
  expect(address(container)).toBe('https://icons.test/v1/solar/box.svg?color=%23EF4444');
  // Set and name are encoded apart, so a slash, question mark or hash in them can't alter the path
  // or the query. No colour is given here, so the default one is sent.
  rerender(<ProjectIcon icon={{ name: 'a/..:b?x=1&color=red#' }} />);
  expect(address(container)).toBe(
    'https://icons.test/v1/a%2F../b%3Fx%3D1%26color%3Dred%23.svg?color=%2312715B',
  );
});

test('without a drawing there is the glyph of all projects, until another icon is chosen', () => {
  const { container, rerender } = render(<ProjectIcon icon={{ name: 'solar:lost', color: '#EF4444' }} />);
  fireEvent.error(container.querySelector('img') as Element);
  expect(container.querySelector('svg')?.getAttribute('stroke')).toBe('#EF4444');
  rerender(<ProjectIcon icon={{ name: 'solar:box' }} />);
  expect(address(container)).toContain('box.svg');
  // Without a colon there is no set, hence no address to ask for.
  rerender(<ProjectIcon icon={{ name: 'box' }} />);
  expect(container.querySelector('svg')).toBeTruthy();
});
