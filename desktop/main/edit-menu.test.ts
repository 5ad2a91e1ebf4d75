/*
 * Checks the entries of the context menu and the undo and redo of both menus. The mocked `Menu`
 * hands each template to `shown` instead of drawing it, so a test reads the latest menu from there
 * and clicks its entries itself.
 */
import { EventEmitter } from 'node:events';
import type { MenuItemConstructorOptions } from 'electron';
import { expect, it, vi } from 'vitest';

const { app, getFocusedWindow, shown } = vi.hoisted(() => ({
  app: { on: vi.fn() },
  getFocusedWindow: vi.fn(),
  shown: vi.fn<(entries: MenuItemConstructorOptions[]) => void>(),
}));
vi.mock('electron', () => ({
  app,
  BrowserWindow: { getFocusedWindow },
  Menu: {
    buildFromTemplate: (entries: MenuItemConstructorOptions[]) => ({ entries, popup: () => shown(entries) }),
    setApplicationMenu: ({ entries }: { entries: MenuItemConstructorOptions[] }) => shown(entries),
  },
}));
vi.mock('../pages/ipc', () => ({}));
vi.mock('../utils/environment', () => ({ isDevelopment: false }));
vi.mock('./session-windows', () => ({}));
const { setupEditMenu } = await import('./edit-menu');
const { setupApplicationMenu } = await import('./menu');

// The third case has only a blank selected, which is trimmed to nothing: no menu opens, so there
// are no roles to compare.
it.each([
  ['a field', { isEditable: true, selectionText: '' }, ['paste', 'selectAll']],
  ['a marked text', { isEditable: false, selectionText: 'Gauge 4' }, ['copy']],
  ['a picture', { isEditable: false, selectionText: ' ' }, undefined],
])('offers over %s what can be done there', (_, clicked, roles) => {
  shown.mockClear();
  setupEditMenu();
  const contents = new EventEmitter();
  // Plays Electron's part: it calls the listener that setupEditMenu has just registered, with a
  // bare emitter as the new page.
  app.on.mock.lastCall?.[1]({}, contents);
  const editFlags = { canPaste: true, canSelectAll: true };
  contents.emit('context-menu', {}, { ...clicked, editFlags });
  // Over a field an entry counts only if `enabled` is true, so undo, cut and the others whose
  // flags are missing here drop out. Elsewhere `copy` has no such property and counts as usable.
  // Separators have no role.
  const entries = shown.mock.lastCall?.[0].filter(
    ({ role, enabled }) => role && (enabled ?? !clicked.isEditable),
  );
  expect(entries?.map(({ role }) => role)).toEqual(roles);
});

it.each(['the menu over the field', 'the menu of the application'])(
  'undoes and redoes by %s what Chromium does not know of in a formatted text',
  (menu) => {
    const executeJavaScript = vi.fn<(code: string) => void>();
    const contents = Object.assign(new EventEmitter(), { executeJavaScript });
    if (menu.endsWith('application')) {
      getFocusedWindow.mockReturnValue({ webContents: contents });
      setupApplicationMenu();
    } else {
      setupEditMenu();
      app.on.mock.lastCall?.[1]({}, contents);
      // The control type `none` marks formatted text. The empty flags show that undo is offered
      // although Chromium reports nothing to undo.
      contents.emit('context-menu', {}, { isEditable: true, formControlType: 'none', editFlags: {} });
    }
    const entries = shown.mock.lastCall?.[0] ?? [];
    // The application's menu holds its entries one level down, in submenus, while the context menu
    // has them at the top.
    const reachable = entries.flatMap((entry) => [
      entry,
      ...(Array.isArray(entry.submenu) ? entry.submenu : []),
    ]);
    for (const { label = '', enabled = true, click } of reachable)
      if (/^(Un|Re)do$/.test(label) && enabled) click?.({} as never, undefined, {} as never);
    // Takes the input type out of each script that was run, which also proves that undo and redo
    // ran once each, in this order.
    expect(executeJavaScript.mock.calls.map(([code]) => /history\w+/.exec(code)?.[0])).toEqual([
      'historyUndo',
      'historyRedo',
    ]);
  },
);
