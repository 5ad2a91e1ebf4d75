import { overReload } from '../../core/storage/over-reload';

/**
 * What was written last, and the blanks behind it: one, an empty line, or both. Saved texts end with a word: whoever is called
 * away, also by a reload, writes the next word after them, and would join it to the last.
 */
let stopped: { text: string; blanks: string } | undefined = overReload('writing.stopped', () => stopped);

/** To be called with what is written, as it will be saved. */
export function noteLastBlanks(text: string, blanks: string): void {
  stopped = { text, blanks };
}

/** What follows this text, if it is the one that was written last. */
export const lastBlanks = (text: string): string =>
  text !== '' && stopped?.text === text ? stopped.blanks : '';
