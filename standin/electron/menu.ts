/*
 * Models menus as flat lists of items that are recorded instead of drawn and are chosen by name.
 * The constructor flattens the template, so an item of a submenu can be chosen directly. A popup's
 * prepared choice and a request for the application's menu both end in `choose`, which quits,
 * edits in the focused window or runs the item's `click`.
 */
import type * as Electron from 'electron';
import { app } from './app';
import { BrowserWindow } from './browser-window';
import { record, takeChoice } from './records';
import { strictEmitter } from './strict-emitter';

type Template = Electron.MenuItemConstructorOptions;

const nameOf = ({ label, role }: Template): string => label ?? role ?? '';

/** The items with those of their submenus. */
const reachable = (items: Template[]): Template[] =>
  items.flatMap((item) => [item, ...(Array.isArray(item.submenu) ? reachable(item.submenu) : [])]);

const EDITING = ['undo', 'redo', 'cut', 'copy', 'paste', 'selectAll'];

export class Menu extends strictEmitter('Menu') {
  static #application: Menu | null = null;

  static buildFromTemplate(items: Template[]): Menu {
    return new Menu(items);
  }

  static setApplicationMenu(menu: Menu | null): void {
    Menu.#application = menu;
    record('Menu.setApplicationMenu', menu ? menu.#names() : []);
  }

  static getApplicationMenu(): Menu | null {
    return Menu.#application;
  }

  readonly #items: Template[];

  constructor(items: Template[]) {
    super();
    // An item that opens a submenu stays in the list, ahead of the submenu's items.
    this.#items = reachable(items).filter(({ type }) => type !== 'separator');
  }

  popup({ callback }: Electron.PopupOptions = {}): void {
    record('Menu.popup', this.#names());
    const choice = takeChoice('popupMenu');
    // The choice is taken at once but carried out after `popup` has returned. `callback` comes
    // after the item's click, and also runs when nothing was chosen.
    setImmediate(() => {
      if (choice !== undefined) this.choose(choice);
      callback?.();
    });
  }

  /** Chooses the item with this label or role. */
  choose(name: string): void {
    const item = this.#items.find(({ label, role }) => label === name || role === name);
    if (!item) throw new Error(`The menu has no item "${name}"`);
    const window = BrowserWindow.getFocusedWindow();
    // These roles take precedence over a `click` of the item; other roles work only if the item
    // has one.
    if (item.role === 'quit') app.quit();
    else if (item.role && EDITING.includes(item.role)) window?.webContents.edit(item.role);
    else if (item.click) item.click(item as never, window as never, {} as never);
    else throw new Error(`The stand-in shell cannot do what "${name}" does`);
  }

  #names(): string[] {
    return this.#items.map(nameOf);
  }
}

export function clickMenuItem(name: string): void {
  const menu = Menu.getApplicationMenu();
  if (!menu) throw new Error('The application has no menu');
  menu.choose(name);
}
