import { useEffect, useRef } from 'react';
import { networkManager } from '../../core/network';
import type { Unsaved, UnsavedTexts } from './unsaved-texts';

/**
 * A text of a record that is written in its place: kept with every letter, and saved when the employee leaves it. `value`
 * is what the server has.
 */
export function useWriting(texts: UnsavedTexts, id: number, value: string, isRequired = false) {
  // What was left half written goes on from there, before anything is written over it.
  useEffect(() => void texts.sendLeft(id), [texts, id]);
  const unsaved = texts.useUnsaved(id);
  const waiting = unsaved && texts.isWaiting(id, unsaved) ? unsaved : undefined;
  /** A text on its way. Where another window has sent it, the server's answers here may lack it for a while. */
  const sent = useRef<Unsaved>(undefined);
  if (unsaved) sent.current = unsaved.state === 'ready' && networkManager.isOnline ? unsaved : undefined;
  else if (sent.current?.before !== value) sent.current = undefined;
  const saved = sent.current && !unsaved ? sent.current.text : value;
  const shown = waiting?.text ?? saved;
  /** What the shown text was written over: while it waits, it lacks what somebody else has written since. */
  const basis = waiting && value !== waiting.text ? waiting.before : saved;
  /** What there was when the employee began to write. */
  const before = useRef<{ value: string; unsaved?: Unsaved }>(undefined);
  /** `seen` is given by a field that may not show yet what somebody else has written. */
  const begin = (seen = shown) => {
    before.current ??= { value: seen.trim() === shown.trim() ? basis : seen, unsaved };
    return before.current.value;
  };
  function drop(): void {
    if (before.current) texts.restore(id, before.current.unsaved);
    before.current = undefined;
  }
  return {
    shown,
    drop,
    keep(text: string, seen?: string): void {
      const original = begin(seen);
      sent.current = undefined;
      texts.keep(id, isRequired && !text.trim() ? original : text, original);
      // Whoever has taken it all back begins anew, in what others may have written until then.
      if (text === original) before.current = undefined;
    },
    write(text: string, seen?: string): void {
      if (isRequired && !text.trim()) drop();
      else texts.write(id, text, begin(seen));
      before.current = undefined;
    },
  };
}
