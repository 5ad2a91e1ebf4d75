import {
  app,
  type ContextMenuParams,
  Menu,
  type MenuItemConstructorOptions,
  type WebContents,
} from 'electron';

type Clicked = Pick<ContextMenuParams, 'isEditable' | 'editFlags' | 'selectionText' | 'formControlType'>;

/**
 * Undo and redo for where the caret is. A formatted text, as a description, has a history of its own. Chromium does not know
 * its steps: it would offer none, and none forward after an undo.
 */
export const historyEntries = (
  contentsAtCaret: () => WebContents | undefined,
): MenuItemConstructorOptions[] =>
  [
    { label: 'Undo', accelerator: 'CommandOrControl+Z' },
    { label: 'Redo', accelerator: 'Shift+CommandOrControl+Z' },
  ].map((entry) => {
    const { label } = entry;
    const event = `new InputEvent('beforeinput', { inputType: 'history${label}', bubbles: true, cancelable: true })`;
    const step = `document.activeElement.dispatchEvent(${event}) && document.execCommand('${label}')`;
    return { ...entry, click: () => void contentsAtCaret()?.executeJavaScript(step) };
  });

function entriesFor(
  { isEditable, editFlags: can, selectionText, formControlType }: Clicked,
  contents: WebContents,
): MenuItemConstructorOptions[] {
  if (!isEditable) return selectionText.trim() ? [{ role: 'copy' }] : [];
  const history: MenuItemConstructorOptions[] =
    formControlType === 'none'
      ? historyEntries(() => contents)
      : [
          { role: 'undo', enabled: can.canUndo },
          { role: 'redo', enabled: can.canRedo },
        ];
  return [
    ...history,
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
      const entries = entriesFor(clicked, contents);
      if (entries.length > 0) Menu.buildFromTemplate(entries).popup();
    });
  });
}
