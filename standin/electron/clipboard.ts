/*
 * Keeps a clipboard in the memory of this process. Writing replaces the whole list of items, and
 * reading returns that same list. Text is stored as a single `text/plain` item, so both ways of
 * writing end in the same variable.
 */
import type * as Electron from 'electron';
import { record } from './records';
import { strict } from './strict-object';

type Content = string | Blob | Promise<string | Blob>;

export class ClipboardItem {
  readonly #contents: Record<string, Content>;

  constructor(contents: Record<string, Content>) {
    this.#contents = contents;
  }

  get types(): string[] {
    return Object.keys(this.#contents);
  }

  async getType(type: string): Promise<Blob> {
    // Awaiting covers plain and promised contents alike. An empty string is still content and
    // becomes an empty blob.
    const content = await this.#contents[type];
    if (content === undefined) throw new Error(`The clipboard item has no ${type}`);
    return typeof content === 'string' ? new Blob([content], { type }) : content;
  }
}

/** The shell cannot reach the system's clipboard. */
let items: ClipboardItem[] = [];

export const clipboard = strict('clipboard', {
  read: async () => items,
  write: async (written: ClipboardItem[]) => {
    items = written;
    record(
      'clipboard.write',
      written.flatMap(({ types }) => types),
    );
  },
  // An empty clipboard gives '', but a first item without `text/plain` rejects.
  readText: async () => (await items[0]?.getType('text/plain'))?.text() ?? '',
  writeText: async (text: string) => {
    items = [new ClipboardItem({ 'text/plain': text })];
  },
} satisfies { [Member in keyof Electron.Clipboard]?: unknown });
