/**
 * Saved texts end with a word. Whoever is called away after a blank, also by a reload, writes the next word after it, and would
 * join it to the last.
 */
const STOPPED_AT_BLANK = 'writing.stoppedAtBlank';

/** To be called with what is written, as it will be saved, and whether a blank follows it. */
export function noteLastBlank(text: string, isThere: boolean): void {
  if (isThere) sessionStorage.setItem(STOPPED_AT_BLANK, text);
  else sessionStorage.removeItem(STOPPED_AT_BLANK);
}

/** Whether this is the text that was written last, and a blank followed it. */
export const hadLastBlank = (text: string): boolean =>
  text !== '' && text === sessionStorage.getItem(STOPPED_AT_BLANK);
