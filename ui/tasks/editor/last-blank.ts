import { overReload } from '../../core/storage/over-reload';

/**
 * What was written last, if a blank follows it. Saved texts end with a word: whoever is called away, also by a reload, writes
 * the next word after it, and would join it to the last.
 */
let stoppedAtBlank: string | undefined = overReload('writing.stoppedAtBlank', () => stoppedAtBlank);

/** To be called with what is written, as it will be saved, and whether a blank follows it. */
export function noteLastBlank(text: string, isThere: boolean): void {
  stoppedAtBlank = isThere ? text : undefined;
}

/** Whether this is the text that was written last, and a blank followed it. */
export const hadLastBlank = (text: string): boolean => text !== '' && text === stoppedAtBlank;
