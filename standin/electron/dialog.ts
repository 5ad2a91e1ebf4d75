/*
 * Answers dialogs without showing them. Each call records its options and then takes the choice
 * prepared for that kind of dialog. Without one, a message box is cancelled and a save dialog gets
 * an unused path in the downloads folder.
 */
import { existsSync, mkdirSync } from 'node:fs';
import { join, parse } from 'node:path';
import type * as Electron from 'electron';
import { app } from './app';
import { record, takeChoice } from './records';
import { strict } from './strict-object';

/** The window is optional. */
type Args<Options> = [options: Options] | [window: unknown, options: Options];

export const dialog = strict('dialog', {
  async showMessageBox(...args: Args<Electron.MessageBoxOptions>): Promise<Electron.MessageBoxReturnValue> {
    // The options come last, whether or not a window precedes them.
    const options = args.at(-1) as Electron.MessageBoxOptions;
    record('dialog.showMessageBox', options);
    const { title = '', message, detail = '', buttons = ['OK'], cancelId = 0 } = options;
    // So that the message can be read in the terminal.
    console.error([title, message, detail].filter(Boolean).join('\n'));
    const choice = takeChoice('messageBox');
    if (choice !== undefined && !buttons.includes(choice))
      throw new Error(`The message box has no button "${choice}"`);
    // With the buttons 'Yes' and 'No', choosing 'No' answers 1.
    return { response: choice === undefined ? cancelId : buttons.indexOf(choice), checkboxChecked: false };
  },

  async showSaveDialog(...args: Args<Electron.SaveDialogOptions>): Promise<Electron.SaveDialogReturnValue> {
    const options = args.at(-1) as Electron.SaveDialogOptions;
    record('dialog.showSaveDialog', options);
    // `??` keeps a chosen '', which then counts as cancelled; only a missing choice leads to
    // `freePath`.
    const filePath = takeChoice('saveDialog') ?? freePath(options.defaultPath ?? 'Untitled');
    return { canceled: filePath === '', filePath };
  },
});

/** A new path in the downloads folder. */
function freePath(suggested: string): string {
  const folder = app.getPath('downloads');
  mkdirSync(folder, { recursive: true });
  // The suggested folder is dropped: `/a/b.txt` becomes `b.txt` in the downloads, or `b (1).txt`
  // if that exists.
  const { name, ext } = parse(suggested);
  let path = join(folder, name + ext);
  for (let copy = 1; existsSync(path); copy++) path = join(folder, `${name} (${copy})${ext}`);
  return path;
}
