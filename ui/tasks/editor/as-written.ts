import type { JSONContent } from '@tiptap/react';
import { getSessionEmployee } from '../../core/session';
import { local } from '../../core/storage/local';

/** A line, or the document of an editor, which becomes plain only where it is needed. */
type Written = string | { toJSON(): JSONContent } | JSONContent;

interface Text {
  saved: string;
  written: Written;
}

/** Whoever is called away more often than this has finished the first ones. */
const MOST = 8;

const KEPT = 'written_last';
/** What was written is kept at the first pause: a page that dies has no other time for it. */
const PAUSE_MS = 500;

/**
 * What was written last, as it is saved and as it stood in its field. A saved text ends with a word: whoever is called away, also
 * by a reload, by a restart or to another text, goes on behind the blank or in the line that they had begun, and would join the
 * next word to the last.
 */
let texts = local.getJson<readonly Text[]>(KEPT) ?? [];
let field: Element | null = null;
let pause: ReturnType<typeof setTimeout> | undefined;

function keep(): void {
  // After a sign-out nothing of it stays on the device.
  if (getSessionEmployee()) local.setJson(KEPT, texts);
}
window.addEventListener('pagehide', keep);

export function noteWritten(saved: string, written: Written): void {
  const others = field === document.activeElement ? texts.slice(0, -1) : texts.slice(1 - MOST);
  field = document.activeElement;
  texts = [...others, { saved, written }];
  clearTimeout(pause);
  pause = setTimeout(keep, PAUSE_MS);
}

/** As this text stood in its field, if it is one of those that were written last. */
export function asWritten(saved: string): string | JSONContent | undefined {
  const text = saved === '' ? undefined : texts.findLast((one) => one.saved === saved);
  return text && JSON.parse(JSON.stringify(text.written));
}
