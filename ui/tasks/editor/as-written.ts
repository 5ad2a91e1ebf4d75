import type { JSONContent } from '@tiptap/react';
import { overReload } from '../../core/storage/over-reload';

/** A line, or the document of an editor, which becomes plain only where it is needed. */
type Written = string | { toJSON(): JSONContent } | JSONContent;

/**
 * What was written last, as it is saved and as it stood in its field. A saved text ends with a word: whoever is called away, also
 * by a reload, goes on behind the blank or in the line that they had begun, and would join the next word to the last.
 */
let last: { saved: string; written: Written } | undefined = overReload('writing.last', () => last);

export function noteWritten(saved: string, written: Written): void {
  last = { saved, written };
}

/** As this text stood in its field, if it is the one that was written last. */
export const asWritten = (saved: string): string | JSONContent | undefined =>
  saved !== '' && last?.saved === saved ? JSON.parse(JSON.stringify(last.written)) : undefined;
