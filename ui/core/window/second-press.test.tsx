/*
 * Plays double clicks as two rounds of pointerdown, mousedown and click, with the page drawn anew
 * in between as the first press would have changed it. What counts is whether the second round is
 * left to the browser and whether its click still reaches the page. The last test is about the
 * caret instead of the click.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { keepDoubleClicksTogether } from './second-press';

// Vitest runs the function that this returns once all tests are over, which ends the listeners.
beforeAll(keepDoubleClicksTogether);
afterEach(cleanup);

const text = <textarea aria-label="Message" />;
/**
 * The name is only a label and not text, so a field that opens afterwards cannot pass for what
 * this button has become. By its key `Two` stays the same element when `One` goes.
 */
const remove = (name: string) => <button key={name} type="button" aria-label={name} />;
const title = <h1 aria-label="Title">Siren</h1>;
const titleField = <input aria-label="Message" defaultValue="Siren" />;
const person = (isChosen: boolean) => (
  <button type="button" role="option" aria-label="Owen" aria-selected={isChosen} />
);
/**
 * Without a key React keeps the element by its place, so the second press meets the same button
 * with only `aria-expanded` changed.
 */
const opener = (isOpen: boolean) => <button type="button" aria-label="Options" aria-expanded={isOpen} />;

/** What is there at the first press and what at the second, what each meets, and whether the second does anything. */
test.each([
  ['the same button', [remove('Next')], [remove('Next')], 'Next', 'Next', true],
  ['the entry that has moved up', [remove('One'), remove('Two')], [remove('Two')], 'One', 'Two', false],
  ['a text below what has closed', [text, remove('Siren')], [text], 'Siren', 'Message', false],
  ['the field that it has become', [title], [titleField], 'Title', 'Message', true],
  ['a field that has opened below it', [remove('Edit')], [text], 'Edit', 'Message', false],
  ['a word', [text], [text], 'Message', 'Message', true],
  ['what it has opened', [opener(false)], [opener(true)], 'Options', 'Options', false],
  ['whom it has chosen', [person(false)], [person(true)], 'Owen', 'Owen', false],
])('the second press of a double click meets %s', (_, before, after, first, second, acts) => {
  const onPress = vi.fn();
  // `fireEvent` returns false for a press that is kept from the browser.
  const press = (name: string, detail: number) => {
    const target = screen.getByLabelText(name);
    fireEvent.pointerDown(target);
    const isLeft = fireEvent.mouseDown(target, { detail });
    return fireEvent.click(target, { detail }) && isLeft;
  };
  const { rerender, container } = render(before);
  container.addEventListener('click', onPress);
  expect(press(first, 1)).toBe(true);
  rerender(after);
  expect(press(second, 2)).toBe(acts);
  // A click that goes astray is stopped at the window on its way down, before the container hears
  // of it.
  expect(onPress).toHaveBeenCalledTimes(acts ? 2 : 1);
  // The next one is meant for what it meets.
  expect(press(second, 1)).toBe(true);
});

test('the second press of a double click leaves the caret in the field that the first has opened', () => {
  const draw = (thread: boolean) => (
    <>
      {text}
      <p>Who has the ladder?</p>
      {thread && <input aria-label="Reply" />}
    </>
  );
  const { rerender } = render(draw(false));
  const press = (detail: number) => {
    const question = screen.getByText('Who has the ladder?');
    fireEvent.pointerDown(question);
    return fireEvent.mouseDown(question, { detail });
  };
  screen.getByLabelText('Message').focus();
  // The focused field was already there at the first press, so a double click on plain words
  // beside it stays the browser's.
  expect([1, 2].map(press)).toEqual([true, true]);
  press(1);
  rerender(draw(true));
  screen.getByLabelText('Reply').focus();
  expect(press(2)).toBe(false);
});
