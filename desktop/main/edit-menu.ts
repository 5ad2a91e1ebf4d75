import { app, type ContextMenuParams, Menu, type MenuItemConstructorOptions } from 'electron';

type Clicked = Pick<ContextMenuParams, 'isEditable' | 'editFlags' | 'selectionText'>;

function entriesFor({ isEditable, editFlags: can, selectionText }: Clicked): MenuItemConstructorOptions[] {
  if (!isEditable) return selectionText.trim() ? [{ role: 'copy' }] : [];
  return [
    { role: 'undo', enabled: can.canUndo },
    { role: 'redo', enabled: can.canRedo },
    { type: 'separator' },
    { role: 'cut', enabled: can.canCut },
    { role: 'copy', enabled: can.canCopy },
    { role: 'paste', enabled: can.canPaste },
    { type: 'separator' },
    { role: 'selectAll', enabled: can.canSelectAll },
  ];
}

/** The menu of the right mouse button, which Electron leaves to the application. A page that shows its own has none of this. */
export function setupEditMenu(): void {
  app.on('web-contents-created', (_event, contents) => {
    contents.on('context-menu', (_event, clicked) => {
      const entries = entriesFor(clicked);
      if (entries.length > 0) Menu.buildFromTemplate(entries).popup();
    });
  });
}
