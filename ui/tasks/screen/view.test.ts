import { fireEvent } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { changeView } from './view';

it('shows the form of a task again, once, on a page that is loaded anew', async () => {
  changeView({ editing: 904 });
  fireEvent(window, new Event('pagehide'));
  vi.resetModules();
  const { enterScreen, viewNow } = await import('./view');
  const leave = enterScreen();
  expect(viewNow().editing).toBe(904);
  leave();
  enterScreen();
  expect(viewNow().editing).toBeUndefined();
});
