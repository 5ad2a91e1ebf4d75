/*
 * Plays composing with fired events, and collects labels in one array so that the order of the
 * acts shows too.
 */
import { fireEvent } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { afterComposing, afterTyping, TYPING_MS } from './after-typing';

test('what nobody has asked for waits for a word that is being composed, however long its forms are looked at', () => {
  vi.useFakeTimers();
  document.body.innerHTML = '<input><button>Call</button>';
  const field = document.querySelector('input') as HTMLInputElement;
  const done: string[] = [];
  const act = (what: string) => afterComposing(() => done.push(what));
  field.focus();
  fireEvent.input(field);
  act('over letters');
  fireEvent.compositionStart(field);
  fireEvent.input(field);
  act('over a word');
  act('ended meanwhile')();
  afterTyping(() => done.push('taken away'));
  vi.advanceTimersByTime(60_000);
  expect(done).toEqual(['over letters']);
  fireEvent.compositionEnd(field);
  // The end of composing runs nothing by itself. The timer that looks again every second finds it,
  // and runs what waits in the order it came.
  vi.advanceTimersByTime(TYPING_MS);
  expect(done).toEqual(['over letters', 'over a word', 'taken away']);

  // Its own button is pressed.
  fireEvent.input(field);
  // With the focus on the button, even the input just fired delays nothing.
  document.querySelector('button')?.focus();
  act('asked for');
  expect(done.at(-1)).toBe('asked for');
  vi.useRealTimers();
});
