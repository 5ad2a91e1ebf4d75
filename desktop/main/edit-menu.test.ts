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

it('undoes and redoes in a formatted text what Chromium does not know of', () => {
  setupEditMenu();
  const executeJavaScript = vi.fn<(code: string) => void>();
  const contents = Object.assign(new EventEmitter(), { executeJavaScript });
  app.on.mock.lastCall?.[1]({}, contents);
  contents.emit('context-menu', {}, { isEditable: true, formControlType: 'none', editFlags: {} });
  for (const { enabled = true, click } of shown.mock.lastCall?.[0].slice(0, 2) ?? [])
    if (enabled) click?.({} as never, undefined, {} as never);
  expect(executeJavaScript.mock.calls.map(([code]) => /history\w+/.exec(code)?.[0])).toEqual([
    'historyUndo',
    'historyRedo',
  ]);
});
