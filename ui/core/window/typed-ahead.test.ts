/*
 * Checks that keys pressed while no field can take them are kept, and written in order into the
 * field that gets the focus later. A test usually starts the keeping with `holdTyping`,
 * `typeAhead` or `typeOn`, types at the body, lets the words go and gives a field the focus. The
 * writing happens in later tasks, so most results are waited for. Other tests are about keys that
 * must stay with the browser, a button or a text that has just been covered.
 */
import { fireEvent, render } from '@testing-library/react';
import { createElement, useEffect, useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../events';
import { TYPING_MS } from './after-typing';
import { openLayer } from './layers';
import { forgetTyped, giveTyped, holdTyping, typeAhead, typeOn } from './typed-ahead';

/**
 * Aims the keys at no field, and tells for each whether it was left to the browser: false means
 * that it was kept.
 */
const type = (...keys: string[]) => keys.map((key) => fireEvent.keyDown(document.body, { key }));

let end: () => void;
let field: HTMLInputElement;
let sent: string[];
beforeEach(() => {
  document.body.innerHTML = '<button>Back</button><input>';
  field = document.querySelector('input') as HTMLInputElement;
  sent = [];
  // Enter sends as in a chat: what stood there goes to `sent` and the field is emptied, so words
  // from before and after an Enter can be told apart.
  field.addEventListener('keydown', ({ key }) => {
    if (key !== 'Enter') return;
    sent.push(field.value);
    field.value = '';
  });
  // Does the part of the browser's editing: `delete` takes off the last character, anything else
  // adds its text at the end. It writes into `field` wherever the focus is, so tests about other
  // fields bring their own.
  document.execCommand = (command, _, text) => {
    field.value = command === 'delete' ? field.value.slice(0, -1) : field.value + text;
    return true;
  };
  // What the test before has left waiting must not turn up in the next one.
  forgetTyped();
  end = holdTyping();
});

test('what is typed on the way waits for its field, and is sent there', async () => {
  // `dispatchEvent` returns false for an event that was used.
  expect(type('H', 'x', 'Backspace', 'i', 'Tab')).toEqual([false, false, false, false, true]);
  // The field of the place that is left.
  field.focus();
  expect(type('!', 'Enter', 'Y')).toEqual([false, false, false]);
  giveTyped();
  // H, x, Backspace and i make `Hi`, and the ! follows. Enter sends that and empties the field, so
  // Y stands there alone.
  await vi.waitFor(() => expect([sent, field.value]).toEqual([['Hi!'], 'Y']));
  expect(type('o')).toEqual([true]);
});

test('a call is declined by Enter as soon as Tab has led to its button', () => {
  const enter = () => fireEvent.keyDown(document.querySelector('button') as Element, { key: 'Enter' });
  type('H', 'i');
  // It ends the sentence of somebody who has not seen the button yet.
  expect(enter()).toBe(false);
  // The same Enter on the same button: only the Tab in between makes it the button's own.
  type('Tab');
  expect(enter()).toBe(true);
});

test.each([
  ['goes on in the next fields of a form', '<input><input><input>', ['Boat', '2', '', '5']],
  ['goes on in a text that a button follows', '<button>Add</button><input>', ['Boat25', '']],
])('who presses Tab just as a call comes %s', async (_, after, expected) => {
  document.body.insertAdjacentHTML('beforeend', after);
  const fields = [...document.querySelectorAll('input')];
  // Writes where the focus is, since the test asks which field each letter reaches.
  document.execCommand = (_, __, text) => {
    (document.activeElement as HTMLInputElement).value += text;
    return true;
  };
  // `Boat` belongs to the first field, 2 to the next one, and 5 two further on, which leaves the
  // third empty. Where a button comes next, the Tabs lead to no other text and all of it stays
  // together as `Boat25`. Shift by itself writes nothing.
  type('B', 'o', 'a', 't', 'Tab', 'Shift', '2', 'Tab', 'Tab', '5');
  end();
  field.focus();
  await vi.waitFor(() => expect(fields.map(({ value }) => value)).toEqual(expected));
});

test('a shortcut to another screen writes nothing in the text below a call', async () => {
  type('H');
  // Left to the browser and not kept either: the text ends as `Hi`, not `H2i`.
  expect(fireEvent.keyDown(document.body, { key: '2', altKey: true })).toBe(true);
  type('i');
  end();
  field.focus();
  await vi.waitFor(() => expect(field.value).toBe('Hi'));
});

test('a field that opens later takes it as well, and sends nothing that stood there unseen', async () => {
  giveTyped();
  type('H', 'i', 'Enter');
  // The draft was there before the words came. An Enter passed on to the field would send both, so
  // nothing is sent, unlike in the first test, where the field was empty.
  field.value = 'Draft ';
  field.focus();
  await vi.waitFor(() => expect([sent, field.value]).toEqual([[], 'Draft Hi']));
});

/** Of the keys that the browser acts on itself, what has the focus by then. */
const actsIn = async (init: KeyboardEventInit) => {
  const isLeft = fireEvent.keyDown(document.activeElement as Element, init);
  // Read before anything else runs: the text below has the focus only while the browser acts on
  // the key, and a task later it is back on what covers the text.
  const { activeElement } = document;
  await new Promise((done) => setTimeout(done));
  return isLeft && activeElement;
};

test('whoever takes a slip back or goes to another word just as something covers the text does it there', async () => {
  const dialog = document.querySelector('button') as HTMLElement;
  field.focus();
  dialog.focus();
  for (const init of [{ key: 'Backspace' }, { key: 'Backspace', ctrlKey: true }, { key: 'ArrowLeft' }]) {
    expect(await actsIn(init)).toBe(field);
    expect(document.activeElement).toBe(dialog);
  }
  // A key that is held down is not led to the text, only one that is pressed anew.
  expect(await actsIn({ key: 'Backspace', repeat: true })).not.toBe(field);
  type('H', 'i');
  expect(await actsIn({ key: 'z', ctrlKey: true })).toBe(field);
  // The waiting letters have been written by the time the shortcut acts in the field, so it finds
  // them there.
  expect(field.value).toBe('Hi');
  // As the end of a call follows its ringing.
  document.body.insertAdjacentHTML('beforeend', '<button>Close</button>');
  dialog.remove();
  (document.querySelector('button') as HTMLElement).focus();
  // Without fake timers this moves only the date; timeouts go on by themselves. The key still
  // reaches the text, although much time has passed and a second button has followed the first.
  vi.setSystemTime(Date.now() + 2 * TYPING_MS);
  expect(await actsIn({ key: 'End' })).toBe(field);
  vi.useRealTimers();
});

test('the next letter takes the place of what was selected in the text below a call, and the others follow it', async () => {
  const dialog = document.querySelector('button') as HTMLElement;
  field.value = 'Old';
  // A key fired by a test changes no text, so this does what the browser would: Ctrl+A selects,
  // and the next key replaces everything.
  field.addEventListener('keydown', ({ key }) => {
    if (key === 'a') field.select();
    else field.value = key;
  });
  field.focus();
  dialog.focus();
  await actsIn({ key: 'a', ctrlKey: true });
  // N is left to the browser with the text focused, since that writes it over the selected `Old`.
  // The o is kept and added afterwards, which makes `No`.
  expect(await actsIn({ key: 'N' })).toBe(field);
  expect(await actsIn({ key: 'o' })).toBe(false);
  end();
  field.focus();
  await vi.waitFor(() => expect(field.value).toBe('No'));
});

const [CTRL, SHIFT] = [{ ctrlKey: true }, { shiftKey: true }];

test('whoever mutes themselves in a call writes on in the text below it, and the next blank presses the button again', async () => {
  document.body.insertAdjacentHTML('beforeend', '<div role="dialog"><button>Mic</button></div>');
  const mic = document.querySelector('[role=dialog] button') as HTMLElement;
  const press = (key: string) => fireEvent.keyDown(mic, { key });
  press('H');
  fireEvent.pointerDown(mic);
  // Straight after the press on the button, Enter and the blank are meant for it. From the i on
  // somebody is writing again, so the second blank is a character: H, i, blank, O.
  expect(['Enter', ' ', 'i', ' ', 'O'].map(press)).toEqual([true, true, false, false, false]);
  end();
  field.focus();
  await vi.waitFor(() => expect(field.value).toBe('Hi O'));
});

// The columns after the name: what is typed once the text is covered, the pause before that in
// milliseconds, the modifier held with Enter, whether the line only ends, and what `holdTyping` is
// told. A bare Enter after 500 ms ends the line, but one that follows a new word still sends.
test.each([
  ['as something covers the text is sent', '', 0, {}, false],
  ['after something has covered the text ends there, and is not sent', '', 500, {}, true],
  ['after its last words, which something covers, is sent with them', '!', 500, {}, false],
  ['by Ctrl+Enter a good while after something has covered the text is sent', '', 2 * TYPING_MS, CTRL, false],
  ['with Shift a good while after something has covered the text ends there', '', 2 * TYPING_MS, SHIFT, true],
  ['a good while after the end of a call has covered the text ends there', '', 2 * TYPING_MS, {}, true, true],
])('a line that ends just %s', async (_, words, pause, held, endsLine, isTold = false) => {
  end = holdTyping(isTold);
  const text = document.createElement('textarea');
  text.value = 'One';
  document.body.append(text);
  document.execCommand = (_, __, written) => {
    text.value += written;
    return true;
  };
  // Shift leaves the key to end a line. Any other keydown sends, which works because letters come
  // by `execCommand` and not as keys.
  text.addEventListener('keydown', (event) => {
    if (event.shiftKey) return;
    event.preventDefault();
    sent.push(text.value);
    text.value = '';
  });
  text.focus();
  const dialog = document.createElement('div');
  dialog.tabIndex = -1;
  document.body.append(dialog);
  dialog.focus();
  vi.setSystemTime(Date.now() + pause);
  type(...words);
  await actsIn({ key: 'Enter', ...held });
  vi.useRealTimers();
  await vi.waitFor(() => expect(document.activeElement).not.toBe(text));
  type('t', 'w', 'o');
  end();
  text.focus();
  // Where the line only ended, `One` is still there and `two` follows below it. Where it was sent
  // the text was emptied, so `two` begins a new one.
  await vi.waitFor(() =>
    expect([sent, text.value]).toEqual(endsLine ? [[], 'One\ntwo'] : [[`One${words}`], 'two']),
  );
});

test('nobody changes a covered text that they were not in', async () => {
  field.focus();
  (document.querySelector('button') as HTMLElement).focus();
  document.body.insertAdjacentHTML('beforeend', '<div tabindex="-1"></div>');
  const dialog = document.body.lastElementChild as HTMLElement;
  // The focus comes here from the button and not from the text, so Backspace has no text to go
  // back to.
  dialog.focus();
  expect(await actsIn({ key: 'Backspace' })).not.toBe(field);
});

test('a message of two lines is sent as one that was begun on the way', async () => {
  const text = document.createElement('textarea');
  document.body.append(text);
  document.execCommand = (_, __, written) => {
    text.value += written;
    return true;
  };
  const pressed = vi.fn();
  text.addEventListener('keydown', (event) => {
    // Notes what stands in the text as each Enter arrives. The one with Shift finds `a`, and as
    // nobody prevents it a line break follows, so the last one finds both lines.
    pressed(text.value, event.shiftKey);
    if (!event.shiftKey) event.preventDefault();
  });
  typeAhead();
  type('a');
  fireEvent.keyDown(document.body, { key: 'Enter', shiftKey: true });
  type('b', 'Enter');
  giveTyped();
  text.focus();
  await vi.waitFor(() =>
    expect(pressed.mock.calls).toEqual([
      ['a', true],
      ['a\nb', false],
    ]),
  );
});

test('a word is taken back on the way like a letter', async () => {
  typeAhead();
  type('H', 'i', ' ', 'x', 'y');
  // Takes back `xy` and leaves the blank before it, so `all` completes `Hi all`.
  fireEvent.keyDown(document.body, { key: 'Backspace', ctrlKey: true });
  type('a', 'l', 'l');
  giveTyped();
  field.focus();
  await vi.waitFor(() => expect(field.value).toBe('Hi all'));
});

test('a line that ended behind what covered the text ends there too', async () => {
  const text = document.createElement('textarea');
  document.body.append(text);
  document.execCommand = (_, __, written) => {
    text.value += written;
    return true;
  };
  text.value = 'One ';
  type('t', 'w', 'o', 'Enter', 't', 'h', 'r', 'e', 'e', 'Enter');
  end();
  text.focus();
  // Between the lines.
  for (let task = 0; task < 3; task++) await new Promise((done) => setTimeout(done));
  // Pressed while the lines are still being written, it must come after the last of them and not
  // in their midst.
  type('!');
  await vi.waitFor(() => expect(text.value).toBe('One two\nthree\n!'));
});

test('keys are free again after two fields have taken the focus at once', async () => {
  giveTyped();
  field.focus();
  field.blur();
  field.focus();
  await new Promise((done) => setTimeout(done));
  // With nothing waiting there is nothing to write, so a second focus in the same task must not
  // keep the keys any longer.
  expect(type('H', 'i')).toEqual([true, true]);
});

/**
 * React sets a controlled field back to its state, so a letter written before `onInput` has taken
 * in the one before could be lost.
 */
function Form() {
  const [value, setValue] = useState('');
  useEffect(() => giveTyped(), []);
  return createElement('input', {
    value,
    autoFocus: true,
    onInput: (event) => setValue(event.currentTarget.value),
  });
}

test('a form that opens with what was typed for it has every word', async () => {
  // React notices changes by a `value` property of its own on the element. The setter of the
  // prototype passes that by, so the `input` event counts as a change, as when a browser writes.
  const { set } = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value') ?? {};
  document.execCommand = (_, __, text) => {
    const focused = document.activeElement as HTMLInputElement;
    set?.call(focused, focused.value + text);
    return focused.dispatchEvent(new Event('input', { bubbles: true }));
  };
  typeAhead();
  type(...'Call Owen');
  render(createElement(Form));
  await vi.waitFor(() => expect(document.activeElement).toHaveProperty('value', 'Call Owen'));
});

test('a field that goes away as soon as it has the focus leaves it to the next one', async () => {
  giveTyped();
  type('H');
  field.focus();
  field.blur();
  // Lets promise callbacks run but no timeout. The field has lost the focus by then, so the next
  // letter is still kept.
  await Promise.resolve();
  expect(type('i')).toEqual([false]);
  field.focus();
  const press = vi.fn();
  window.addEventListener('keydown', press);
  await vi.waitFor(() => expect(field.value).toBe('Hi'));
  window.removeEventListener('keydown', press);
  // The letters get into a focused field without a keydown that the rest of the window could take
  // for a shortcut.
  expect(press).not.toHaveBeenCalled();
});

test('a blank in the middle of a sentence presses no button that has just appeared', () => {
  type('H', 'i');
  const press = () => fireEvent.keyDown(document.querySelector('button') as Element, { key: ' ' });
  expect(press()).toBe(false);
  // After a pause of `TYPING_MS` the sentence is over, and the same blank on the same button is
  // left to it.
  vi.setSystemTime(Date.now() + TYPING_MS);
  expect(press()).toBe(true);
  vi.useRealTimers();
});

test('shortcuts and buttons go on, and so do all keys after a press elsewhere', async () => {
  expect(fireEvent.keyDown(document.body, { key: 'f', ctrlKey: true })).toBe(true);
  expect(fireEvent.keyDown(document.querySelector('button') as Element, { key: 'Enter' })).toBe(true);
  type('H');
  fireEvent.pointerDown(document.querySelector('button') as Element);
  expect(type('i')).toEqual([true]);
  giveTyped();
  field.focus();
  // The press frees the keys that come after it but drops nothing: H is still written, and i is
  // not.
  await vi.waitFor(() => expect(field.value).toBe('H'));
});

test('what was meant for a place that is not there is written nowhere else', async () => {
  type('H', 'i', 'Enter');
  field.focus();
  // Has to come before `giveTyped`, or the focused field would get the words and the Enter.
  forgetTyped();
  giveTyped();
  await new Promise((done) => setTimeout(done));
  expect([sent, field.value, type('!')]).toEqual([[], '', [true]]);
});

test.each([
  [
    'the field that a key finds',
    () => window.addEventListener('keydown', () => field.focus(), { capture: true, once: true }),
  ],
  ['the one that has the focus by then', () => field.focus()],
])('what is typed on while something is saved goes to %s, however long that takes', async (_, prepare) => {
  forgetTyped();
  // Ends what `beforeEach` has begun, so that only `typeOn` keeps the keys here.
  end();
  vi.useFakeTimers();
  const saved = typeOn();
  type('H', 'i', 'Enter', 'Y', 'o', 'u');
  vi.advanceTimersByTime(30_000);
  vi.useRealTimers();
  prepare();
  await saved();
  await vi.waitFor(() => expect([sent, field.value]).toEqual([['Hi'], 'You']));
});

test('what is typed on while a dialog saves waits below it, where it was refused and stays open', async () => {
  const close = openLayer(() => {});
  const saved = typeOn();
  type('H', 'i');
  // The dialog is still open, so the end of the saving gives nothing out yet and the ! joins what
  // waits.
  await saved();
  type('!');
  close();
  // At once, since a closed layer gives the focus back a task later, and only where the body still
  // has it.
  field.focus();
  await vi.waitFor(() => expect(field.value).toBe('Hi!'));
});

test('what was typed while something covered the window goes on in the text below it', async () => {
  type('H', 'i');
  end();
  // The field has the focus only after the next task.
  expect(type('!')).toEqual([false]);
  field.focus();
  await vi.waitFor(() => expect(field.value).toBe('Hi!'));
});

test('whoever had pressed something before it came goes on in the field that a key finds', async () => {
  type('H', 'i');
  end();
  // Nobody types after this, so the listener can run only for a key that is sent out for the
  // waiting words.
  window.addEventListener('keydown', () => field.focus(), { capture: true, once: true });
  await vi.waitFor(() => expect(field.value).toBe('Hi'));
});

test('what covers the window for long, or is followed by something else, loses no letter, and Enter answers it after a pause', async () => {
  vi.useFakeTimers();
  type('H', 'i');
  vi.advanceTimersByTime(60_000);
  // A minute after the last letter Enter ends no sentence any more and answers what covers the
  // window.
  expect(type('Enter')).toEqual([true]);
  fireEvent.pointerDown(document.body);
  type(',');
  // Anyone who presses a button of it means no text with the next keys.
  fireEvent.pointerDown(document.querySelector('button') as Element);
  expect(type('x')).toEqual([true]);
  end();
  // The second cover follows before any field had the focus, so what waits has to outlast the end
  // of the first.
  end = holdTyping();
  type('!');
  vi.advanceTimersByTime(60_000);
  end();
  vi.useRealTimers();
  field.focus();
  // `Hi`, the comma after a press on nothing, and the ! typed under the second cover; x was left
  // to the browser.
  await vi.waitFor(() => expect(field.value).toBe('Hi,!'));
});

test.each([
  ['the page goes', () => fireEvent(window, new Event('pagehide'))],
  ['the browser goes back', () => fire('screen:leaving', {})],
  ['somebody follows a notice', typeAhead],
  ['the press on one ends', () => fireEvent.pointerDown(document.body)],
])('what was typed over a text stands in it before %s', async (_, leave) => {
  const dialog = document.querySelector('button') as HTMLElement;
  field.focus();
  dialog.focus();
  type('H', 'i', ' ');
  leave();
  // Looked at without waiting, as a page that goes may run no later task: the words must stand
  // there when the event returns. The blank at the end is kept and nothing is sent.
  expect([sent, field.value]).toEqual([[], 'Hi ']);
  await Promise.resolve();
  expect(document.activeElement).not.toBe(field);
});
