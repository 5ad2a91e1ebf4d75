/*
 * Plays a reload within one test: the forms come back on the first entry only.
 */
import { fireEvent } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { changeView } from './view';

it('shows the forms that were open again, once, on a page that is loaded anew', async () => {
  const open = { editing: 904, composer: { projectId: null }, isNewProjectOpen: true };
  changeView(open);
  fireEvent(window, new Event('pagehide'));
  // The import below then runs the module anew, with a store and `formsLeft` of its own.
  vi.resetModules();
  const { enterScreen, viewNow } = await import('./view');
  const leave = enterScreen();
  expect(viewNow()).toMatchObject(open);
  leave();
  enterScreen();
  expect(Object.keys(viewNow())).not.toContain('composer');
});
