import { EventEmitter } from 'node:events';
import type { MenuItemConstructorOptions } from 'electron';
import { expect, it, vi } from 'vitest';

const { app, shown } = vi.hoisted(() => ({
  app: { on: vi.fn() },
  shown: vi.fn<(entries: MenuItemConstructorOptions[]) => void>(),
}));
vi.mock('electron', () => ({
  app,
  Menu: { buildFromTemplate: (entries: MenuItemConstructorOptions[]) => ({ popup: () => shown(entries) }) },
}));
const { setupEditMenu } = await import('./edit-menu');

it.each([
  ['a field', { isEditable: true, selectionText: '' }, ['paste', 'selectAll']],
  ['a marked text', { isEditable: false, selectionText: 'Gauge 4' }, ['copy']],
  ['a picture', { isEditable: false, selectionText: ' ' }, undefined],
])('offers over %s what can be done there', (_, clicked, roles) => {
  shown.mockClear();
  setupEditMenu();
  const contents = new EventEmitter();
  app.on.mock.lastCall?.[1]({}, contents);
  const editFlags = { canPaste: true, canSelectAll: true };
  contents.emit('context-menu', {}, { ...clicked, editFlags });
  const entries = shown.mock.lastCall?.[0].filter(
    ({ role, enabled }) => role && (enabled ?? !clicked.isEditable),
  );
  expect(entries?.map(({ role }) => role)).toEqual(roles);
});
