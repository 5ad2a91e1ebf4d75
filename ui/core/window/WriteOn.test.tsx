/*
 * Settles where a key goes when the focus is on a button, a list, a menu or the page instead of in
 * a text: to the field that was left, to the control itself, or nowhere. The tests focus a field,
 * go elsewhere by pointer or keyboard, press a key there and look at the focus. An `input` event
 * makes the text one that is being written just now; without it the text counts as left earlier.
 * What is inserted by command is read from a mocked `document.execCommand`, whose third argument
 * is the text.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { Fragment, type ReactNode, useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { Dialog, DialogTitle, Popover, PopoverContent, SearchField } from '../controls';
import { giveTyped, typeAhead } from './typed-ahead';
import { isWriting, WriteOn } from './WriteOn';

// Takes down what a test has rendered. Several tests use the same labels, and a leftover field
// would be found twice.
afterEach(cleanup);

/**
 * With `defaultValue` the text lives in the DOM, so a test can read and change it without state of
 * its own.
 */
const description = <textarea aria-label="Description" defaultValue="Bring the long" />;

/** What is on the page, which field was left last, what was pressed since, the key, and whether the field has it. */
test.each([
  ['after a button', description, 'Description', 'Save', 'l', true],
  ['after a button that is gone', description, 'Description', undefined, 'l', true],
  [
    'after a button that is gone from a list, which stays open',
    <Fragment key="members">
      {description}
      <Popover open>
        <PopoverContent data-only-read>Members</PopoverContent>
      </Popover>
    </Fragment>,
    'Description',
    undefined,
    'l',
    true,
  ],
  [
    'after a tool of the code in it',
    <section key="notes" aria-label="Notes" contentEditable suppressContentEditableWarning>
      <div contentEditable={false}>
        <button type="button">Copy code</button>
      </div>
    </section>,
    'Notes',
    'Copy code',
    'l',
    true,
  ],
  ['a blank after a button', description, 'Description', 'Save', ' ', true],
  ['a blank on the page, which it turns', description, 'Description', 'Text', ' ', false],
  ['a key of the screen', <div key="list" data-keys="cjk" />, 'Title', 'Save', 'c', false],
  [
    'that key while the screen is covered',
    <div key="list" data-keys="cjk" inert />,
    'Title',
    'Save',
    'c',
    true,
  ],
  [
    'after an amount',
    <input key="amount" aria-label="Amount" inputMode="decimal" />,
    'Amount',
    'Save',
    '5',
    false,
  ],
  ['after a date', <input key="date" aria-label="Date" type="date" />, 'Date', 'Save', '5', false],
  [
    'after a number of minutes',
    <input key="duration" aria-label="Duration" type="number" />,
    'Duration',
    'Save',
    '5',
    false,
  ],
  [
    'in a menu, where letters choose',
    <div key="menu" role="menu">
      <button type="button">Entry</button>
    </div>,
    'Title',
    'Entry',
    'e',
    false,
  ],
  [
    'in a dialog over the text',
    <Dialog key="dialog" open onClose={() => {}}>
      <DialogTitle>Delete it?</DialogTitle>
      <button type="button">Yes</button>
    </Dialog>,
    'Title',
    'Yes',
    'l',
    false,
  ],
  [
    'in the dialog of the text',
    <Dialog key="dialog" open onClose={() => {}}>
      <DialogTitle>New task</DialogTitle>
      <button type="button">High</button>
      {description}
    </Dialog>,
    'Description',
    'High',
    ' ',
    true,
  ],
  [
    'a key of the screen in a dialog over it',
    <div key="list" data-keys="cjk">
      <Dialog open onClose={() => {}}>
        <DialogTitle>New task</DialogTitle>
        <button type="button">Create task</button>
        {description}
      </Dialog>
    </div>,
    'Description',
    'Create task',
    'c',
    true,
  ],
])('whoever writes on %s', (_, page, left, pressed, key, isWritten) => {
  // The title, the button and the paragraph are there for every row, so a row can name them
  // without having them on its own page.
  render(
    <>
      <WriteOn />
      <input aria-label="Title" defaultValue="Ladders" />
      <button type="button">Save</button>
      <p>Text</p>
      {page}
    </>,
  );
  const field = screen.getByLabelText(left);
  // No `input` event follows, so in these rows nobody is in the middle of a sentence; the field is
  // merely the last one that had the focus.
  field.focus();
  field.blur();
  // Once a focused button is gone, the browser sends keys to the body. A row without a pressed
  // element stands for that.
  const target = pressed ? screen.getByText(pressed) : document.body;
  // The press tells that the pointer led here. After Tab, a letter on a button would stay there,
  // as a later test has it.
  fireEvent.pointerDown(target);
  fireEvent.keyDown(target, { key });
  // Compared to a boolean, because a row with false asks only that this field has no focus,
  // wherever else it may be.
  expect(document.activeElement === field).toBe(isWritten);
});

test('whoever has looked something up in the middle of a sentence writes on in it', () => {
  render(
    <>
      <WriteOn />
      {description}
      <input type="search" aria-label="Search" />
      <button type="button">Mute</button>
      <input type="range" />
    </>,
  );
  const field = screen.getByLabelText('Description');
  field.focus();
  // A search field is focused last, yet the letter must go to the description: a search is not
  // taken for the text to return to.
  screen.getByLabelText('Search').focus();
  // The first round ends with the focus back in the field, so the second one shows the same way
  // back from a slider, which takes no letters either.
  for (const pressed of [screen.getByText('Mute'), screen.getByRole('slider')]) {
    pressed.focus();
    fireEvent.keyDown(pressed, { key: 'l' });
    expect(document.activeElement).toBe(field);
  }
});

// The function is what happens between the press on the list and the letter. Looking, choosing and
// pressing the label leave the letter to the sentence; an arrow key shows that the list is being
// used by keys, and it keeps the letter.
test.each([
  ['only looked at its choices writes on in it', () => {}, true],
  [
    'chosen something writes on in it',
    (list: Element) => fireEvent.change(list, { target: { value: 'Site visits' } }),
    true,
  ],
  ['pressed its name writes on in it', () => fireEvent.pointerDown(screen.getByText('Project')), true],
  [
    'turned to the choices again by keys chooses',
    (list: Element) => fireEvent.keyDown(list, { key: 'ArrowDown' }),
    false,
  ],
])('whoever has pressed a list in the middle of a sentence and %s', (_, turn, isWritten) => {
  render(
    <>
      <WriteOn />
      {description}
      <label htmlFor="project">Project</label>
      <select id="project" defaultValue="River board">
        <option>River board</option>
        <option>Site visits</option>
      </select>
    </>,
  );
  const [field, list] = [screen.getByLabelText('Description'), screen.getByLabelText('Project')];
  field.focus();
  fireEvent.input(field);
  fireEvent.pointerDown(list);
  // A dispatched `pointerdown` moves no focus, as a real press would, so the focus is set by hand.
  list.focus();
  turn(list);
  fireEvent.keyDown(list, { key: 'l' });
  expect(document.activeElement).toBe(isWritten ? field : list);
});

test.each([
  ['in the middle of a sentence', true, false, ['Backspace', 'z', 'Z', 'я']],
  ['long after it was written', false, false, []],
  ['by the keyboard', true, true, []],
])('a slip is taken back and undone after a press on a button %s', (_, isWriting, isLed, heard) => {
  // Filled by the field's own handler, so it shows that the key itself has reached the field and
  // not just that the focus has moved.
  const keys: string[] = [];
  render(
    <>
      <WriteOn />
      <textarea aria-label="Description" defaultValue="Bring" onKeyDown={({ key }) => keys.push(key)} />
      <button type="button">Priority</button>
    </>,
  );
  const [field, button] = [screen.getByLabelText('Description'), screen.getByText('Priority')];
  // The last one is on a Russian keyboard.
  const undone = [{ key: 'z' }, { key: 'Z' }, { key: 'я', code: 'KeyZ' }].map((press) => ({
    ...press,
    ctrlKey: true,
  }));
  // Each key begins from the field again, because the one before may have moved the focus. That
  // makes four separate slips, each after its own press on the button.
  for (const press of [{ key: 'Backspace' }, ...undone]) {
    field.focus();
    if (isWriting) fireEvent.input(field);
    fireEvent.pointerDown(button);
    button.focus();
    // Tab on the button marks it as chosen by the keyboard, and then even a fresh sentence gets
    // none of the keys.
    if (isLed) strike(button, 'Tab');
    fireEvent.keyDown(button, press);
  }
  expect(keys).toEqual(heard);
});

// On a Russian layout the position of the key counts: the letter on `KeyV` pastes and so is
// writing, while the one on `KeyC` copies and changes no text.
test.each([
  ['v', 'KeyV', true],
  ['м', 'KeyV', true],
  ['с', 'KeyC', false],
])('Ctrl and "%s" beside a text pastes there', (key, code, isWritten) => {
  expect(isWriting(new KeyboardEvent('keydown', { key, code, ctrlKey: true }))).toBe(isWritten);
});

test('Escape leads from any search back to the sentence, once it is empty', () => {
  render(
    <>
      <WriteOn />
      {description}
      <SearchField aria-label="Search" value="" onChange={() => {}} />
      <input type="search" aria-label="Search again" defaultValue="ladder" />
    </>,
  );
  const [field, search] = [screen.getByLabelText('Description'), screen.getByLabelText('Search')];
  const again = screen.getByLabelText<HTMLInputElement>('Search again');
  // Two searches are passed in a row, so the way back has to skip the first of them and end in the
  // description.
  for (const place of [field, search, again]) place.focus();
  // The search still holds `ladder`, so this Escape is left to it and the focus stays.
  fireEvent.keyDown(again, { key: 'Escape' });
  expect(document.activeElement).toBe(again);
  again.value = '';
  // A key that was used closes no thread in which the sentence stands.
  expect(fireEvent.keyDown(again, { key: 'Escape' })).toBe(false);
  expect(document.activeElement).toBe(field);
});

test('a sentence that no field takes presses no button between its words or at its end', () => {
  render(
    <>
      <WriteOn />
      <button type="button">Delete</button>
    </>,
  );
  const button = screen.getByText('Delete');
  // `fireEvent` returns false for a key that was used.
  const press = (key: string) => fireEvent.keyDown(button, { key });
  fireEvent.pointerDown(button);
  // The first blank still belongs to the button, since no letter came before it. After `a` a
  // sentence is under way, so the next blank and the Enter are used up and press nothing.
  expect([' ', 'a', ' ', 'b', 'Enter'].map(press)).toEqual([true, true, false, true, false]);
  // A new press ends that sentence, and the same Enter reaches the button again.
  fireEvent.pointerDown(button);
  expect(press('Enter')).toBe(true);
});

test.each([
  ['in the middle of a sentence there', 0, false],
  ['long after it', 60_000, true],
])(
  'whoever has gone by a menu from a text to another screen opens it again with a blank %s',
  (_, rest, isOpened) => {
    // Only the clock is faked. Timers keep running as they are, and the time moves when the test
    // sets it.
    vi.useFakeTimers({ toFake: ['Date'] });
    const page = (text?: ReactNode) => (
      <>
        <WriteOn />
        <button type="button" aria-haspopup="menu">
          Profile
        </button>
        {text}
      </>
    );
    const { rerender } = render(page(<textarea aria-label="Report" defaultValue="Both gates" />));
    // No `input` event is sent: a click in the text is enough here for it to count as being
    // written.
    fireEvent.click(screen.getByLabelText('Report'));
    // The text leaves the page while the button stays, so no field is left that could take the
    // blank. Right after the click the blank is used up; a minute later it opens the menu.
    rerender(page());
    vi.setSystemTime(Date.now() + rest);
    const opener = screen.getByText('Profile');
    fireEvent.pointerDown(opener);
    opener.focus();
    // `fireEvent` returns false for a key that was used.
    expect(fireEvent.keyDown(opener, { key: ' ' })).toBe(isOpened);
    vi.useRealTimers();
  },
);

// `moved` is what was typed on the list before it was clear that it names nothing there. The key
// that settles it is not part of it: after `to`, the `b` fits no `Tom Hale`, so `to` is inserted
// and the focus moves in time for the browser to type the `b` itself. `tom h` still fits the name,
// blank and all, and stays with the list.
test.each([
  ['by its first blank', 'listbox', ' ', '', true],
  ['by a blank after a word that is no name', 'listbox', 'by ', 'by', true],
  ['by a letter that a menu does not have', 'menu', 'tob', 'to', true],
  ['but not by a name with a blank', 'listbox', 'tom h', '', false],
  ['but not once the arrows have led through it', 'listbox', ['ArrowDown', ' '], '', false],
])('a sentence goes on over a list that was pressed in its middle: %s', (_, role, keys, moved, isWritten) => {
  const write = vi.fn();
  document.execCommand = write;
  render(
    <>
      <WriteOn />
      {description}
      <div role={role} tabIndex={-1}>
        Tom Hale
      </div>
    </>,
  );
  const [field, list] = [screen.getByLabelText('Description'), screen.getByRole(role)];
  field.focus();
  fireEvent.input(field);
  fireEvent.pointerDown(list);
  list.focus();
  // A string is walked letter by letter; the row with an arrow key needs an array, as the name of
  // that key is longer than one character.
  for (const key of keys) fireEvent.keyDown(list, { key });
  expect(document.activeElement).toBe(isWritten ? field : list);
  // Joined, so it does not matter whether the letters are inserted one by one or together.
  expect(write.mock.calls.map(([, , text]) => text).join('')).toBe(moved);
});

test('whoever types a time on its button, and so in the list that it opens, chooses it by Enter at once', () => {
  render(
    <>
      <WriteOn />
      <button type="button">3:00pm</button>
      <div role="listbox">9:00pm</div>
    </>,
  );
  const press = (on: string, key: string) => fireEvent.keyDown(screen.getByText(on), { key });
  // The digit on the button and the one on the list are both left to them. Neither begins a
  // sentence, or the Enter that follows would be used up as it is after letters on a button.
  expect([press('3:00pm', '9'), press('9:00pm', '9')]).toEqual([true, true]);
  expect([press('9:00pm', 'Enter'), press('3:00pm', 'Enter')]).toEqual([true, true]);
});

test('a letter on a tool of a text, to which Tab has led on the way there, is written in that text', () => {
  render(
    <>
      <WriteOn />
      <input aria-label="Title" defaultValue="Ladders" />
      <div>
        <div role="toolbar">
          <button type="button">Bold</button>
        </div>
        <p contentEditable suppressContentEditableWarning>
          Bring
        </p>
      </div>
    </>,
  );
  const tool = screen.getByText('Bold');
  // The title is the field that was left last, yet the letter must go to the text that the tool
  // belongs to.
  screen.getByLabelText('Title').focus();
  tool.focus();
  strike(tool, 'Tab');
  // A blank is how the keyboard presses a tool, so it stays there; the letter after it has no such
  // use and goes on to the text.
  fireEvent.keyDown(tool, { key: ' ' });
  expect(document.activeElement).toBe(tool);
  fireEvent.keyDown(tool, { key: 'l' });
  expect(document.activeElement).toBe(screen.getByText('Bring'));
});

/** Presses a key that may lead somewhere, as Alt+← to another screen. */
function strike(target: Element, key: string, altKey = false): void {
  fireEvent.keyDown(target, { key, altKey });
  // Both halves land on one element, which already has the focus where a test calls this for Tab.
  fireEvent.keyUp(target, { key });
}

// `isLed` says that the focus stays where Tab has led. A button gives the key back to the text
// that was being written, and so does a blank that would press it; another field keeps what is
// typed.
test.each([
  ['Shift+Tab in a line, which led to a button, goes on in the text', 'button', true, 'l', false],
  ['Shift+Tab in a line, which led to another text, goes on there', 'input', true, 'l', true],
  ['Tab in a line goes on in the text, also with a blank', 'button', false, ' ', false],
])('whoever writes on at once after %s', (_, to, shiftKey, key, isLed) => {
  render(
    <>
      <WriteOn />
      <input />
      <button type="button">Copy</button>
      <p contentEditable suppressContentEditableWarning>
        Bring
      </p>
    </>,
  );
  const text = screen.getByText('Bring');
  const led = document.querySelector(to) as HTMLElement;
  text.focus();
  fireEvent.input(text);
  // Tab goes down in the text and comes up where it has led, as in a browser, so the two halves
  // are sent to different elements.
  fireEvent.keyDown(text, { key: 'Tab', shiftKey });
  led.focus();
  fireEvent.keyUp(led, { key: 'Tab', shiftKey });
  fireEvent.keyDown(led, { key });
  expect(document.activeElement).toBe(isLed ? led : text);
});

test('a letter on a button that was chosen with Tab changes no text, and after a press on it replaces none', () => {
  render(
    <>
      <WriteOn />
      <input aria-label="About" defaultValue="Gauges" />
      <button type="button">Time zone</button>
      <div role="menu" />
    </>,
  );
  const field = screen.getByLabelText<HTMLInputElement>('About');
  const zone = screen.getByText('Time zone');
  field.focus();
  // The whole text is selected, so a letter that came back to this selection would replace all of
  // `Gauges`.
  field.select();
  zone.focus();
  strike(zone, 'Tab');
  fireEvent.keyDown(zone, { key: 'e' });
  expect(document.activeElement).toBe(zone);
  // From here the pointer has led to the button. The arrow keys that follow, with Alt or without,
  // must not make it count as chosen by the keyboard again.
  fireEvent.pointerDown(zone);
  // A look at its entries by the arrows, and one at another screen.
  strike(screen.getByRole('menu'), 'ArrowDown');
  strike(zone, 'ArrowLeft', true);
  // To the next picture.
  strike(zone, 'ArrowRight');
  fireEvent.keyDown(zone, { key: 'e' });
  // The caret stands at 6, the length of `Gauges`: the selection is gone, and the letter is added
  // at the end.
  expect([document.activeElement, field.selectionStart]).toEqual([field, 6]);
});

test('a blank on the page parts the words of a sentence that was being written just before', () => {
  render(
    <>
      <WriteOn />
      <main tabIndex={-1}>{description}</main>
    </>,
  );
  const field = screen.getByLabelText('Description');
  field.focus();
  // This event makes the difference to the blank that turns the page in the first table: the
  // sentence is fresh, so the blank is a part of it.
  fireEvent.input(field, { target: { value: 'Bring the long ladder' } });
  screen.getByRole('main').focus();
  fireEvent.keyDown(screen.getByRole('main'), { key: ' ' });
  expect(document.activeElement).toBe(field);
});

/** A text, and what is looked at in its place until the same button is pressed again. */
function Notes() {
  // Hidden at first, so one click mounts the field, whose ref takes the focus at once. The blank
  // that pressed the button was therefore never typed in it.
  const [isHidden, setHidden] = useState(true);
  return (
    <>
      <button type="button" onClick={() => setHidden(false)}>
        Pins
      </button>
      {!isHidden && <textarea ref={(field) => field?.focus()} defaultValue="Bring the long" />}
    </>
  );
}

/** Presses that button with the space bar. Returns what hears of all that is written then. */
function closeNotes() {
  const write = vi.fn();
  document.execCommand = write;
  render(
    <>
      <WriteOn />
      <Notes />
    </>,
  );
  const button = screen.getByRole('button');
  fireEvent.pointerDown(button);
  button.focus();
  // A dispatched key causes no click of its own, so the click that the space bar makes in a
  // browser is sent after it.
  fireEvent.keyDown(button, { key: ' ' });
  fireEvent.click(button);
  return write;
}

test('a blank that closes what was looked up by its button parts the words of the text below', () => {
  const write = closeNotes();
  // The blank is made up for when a letter shows that writing goes on. The letter is not among the
  // inserted texts, because its key is pressed in the field itself.
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'l' });
  expect(write.mock.calls.map(([, , text]) => text)).toEqual([' ']);
});

test.each([
  [' ', ' '],
  ['by ', 'by '],
  ['river ', ' '],
])(
  'what is typed over an open list of choices and names none goes on in the sentence: "%s"',
  (keys, written) => {
    const write = vi.fn();
    document.execCommand = write;
    render(
      <>
        <WriteOn />
        {description}
        <select>
          <option>River board</option>
        </select>
      </>,
    );
    const [field, list] = [screen.getByLabelText('Description'), screen.getByRole('combobox')];
    field.focus();
    fireEvent.input(field);
    fireEvent.pointerDown(list);
    list.focus();
    // While the list is open its keys are sent to the option. `river` names the choice and stays
    // out of the text, so of `river ` only the blank is carried over; `by ` names none and goes
    // over whole.
    for (const key of keys) fireEvent.keyDown(screen.getByRole('option'), { key });
    // The last letter is pressed on the list itself. It brings the focus back to the field, and
    // what was typed before must have been inserted in a single call.
    fireEvent.keyDown(list, { key: 'l' });
    expect(document.activeElement).toBe(field);
    expect(write.mock.calls.map(([, , text]) => text)).toEqual([written]);
  },
);

test('a blank that ends a recording parts no word whose first letter was held back until that is understood', async () => {
  const write = closeNotes();
  const field = screen.getByRole('textbox');
  // From here the letter is held back, until `giveTyped` lets it out. It then comes through
  // `execCommand` and not at once, hence the wait below.
  typeAhead();
  fireEvent.keyDown(field, { key: 'l' });
  giveTyped();
  field.focus();
  await vi.waitFor(() => expect(write).toHaveBeenCalled());
  // If the blank were still owed, this second letter would bring it, and the calls would hold more
  // than the `l`.
  fireEvent.keyDown(field, { key: 'a' });
  expect(write.mock.calls.map(([, , text]) => text)).toEqual(['l']);
});

// A blank or an Enter alone may be meant for the link or the page. The letter after it shows that
// it was meant for the text, and then it is inserted first, Enter as a line break. An empty text
// has no words to part and gets nothing.
test.each([
  ['Bring the long', 'link', [' ', 'l'], [' ']],
  ['Bring the long', 'main', ['Enter', 'l'], ['\n']],
  ['', 'link', [' ', 'l'], []],
  ['Bring the long', 'link', ['l'], []],
])(
  'a text that was left long ago, "%s", has also the key before a letter on the %s: %j',
  (text, role, keys, written) => {
    const write = vi.fn();
    document.execCommand = write;
    render(
      <>
        <WriteOn />
        <textarea aria-label="Notes" defaultValue={text} />
        <a href="#notes">Invoice</a>
        <main tabIndex={-1} />
      </>,
    );
    const pressed = screen.getByRole(role);
    screen.getByLabelText('Notes').focus();
    fireEvent.pointerDown(pressed);
    pressed.focus();
    for (const key of keys) fireEvent.keyDown(pressed, { key });
    expect(document.activeElement).toBe(screen.getByLabelText('Notes'));
    expect(write.mock.calls.map(([, , text]) => text)).toEqual(written);
  },
);

test.each([
  ['a look into a menu ends its line', 'button', 'just before', false, 'Bring the long\n'],
  ['a look at a message ends its line with Shift', 'article', 'just before', false, 'Bring the long\n'],
  ['a look into a menu opens it again', 'button', 'long ago', false, 'Bring the long'],
  ['a look into a menu opens it again', 'button', 'just before', true, 'Bring the long'],
])(
  'Enter after %s, from its %s: the text was written %s, and the keyboard led there: %s',
  (_, role, when, isLed, text) => {
    // Appends to whichever field has the focus, so the line break shows in the value only if the
    // focus was moved before the insertion.
    document.execCommand = (_, __, added = '') => {
      const focused = document.activeElement as HTMLTextAreaElement;
      return fireEvent.change(focused, { target: { value: focused.value + added } });
    };
    render(
      <>
        <WriteOn />
        <button type="button" aria-haspopup="menu">
          Profile
        </button>
        <article tabIndex={-1} />
        {description}
      </>,
    );
    const field = screen.getByLabelText<HTMLTextAreaElement>('Description');
    const opener = screen.getByRole(role);
    field.focus();
    if (when === 'just before') fireEvent.input(field);
    fireEvent.pointerDown(opener);
    opener.focus();
    // With Tab the menu was chosen on purpose, so Enter belongs to it, however fresh the sentence
    // is.
    if (isLed) strike(opener, 'Tab');
    // On the article Shift is held too, and the line must end all the same.
    fireEvent.keyDown(opener, { key: 'Enter', shiftKey: role === 'article' });
    expect(field.value).toBe(text);
  },
);

test.each([
  ['begun there', false],
  ['begun before another screen was open', true],
])('Enter sends a message that was %s also after a reaction to another one', (_, isLeft) => {
  const press = vi.fn();
  const chat = (
    <>
      <WriteOn />
      <button type="button">👍</button>
      <textarea aria-label="Message" data-chat-input="true" defaultValue="At two" onKeyDown={press} />
    </>
  );
  const { unmount } = render(chat);
  const enter = () => screen.getByLabelText('Message').focus();
  enter();
  fireEvent.input(screen.getByLabelText('Message'));
  fireEvent.click(screen.getByLabelText('Message'));
  if (isLeft) {
    // The chat is built anew, with another element for the message, so the draft cannot be known
    // again by the element that was clicked before.
    unmount();
    render(chat);
    enter();
  }
  const reaction = screen.getByText('👍');
  fireEvent.pointerDown(reaction);
  reaction.focus();
  // A key that is held down repeats, and such a repeat must not send the message; the separate
  // press after it does.
  fireEvent.keyDown(reaction, { key: 'Enter', repeat: true });
  expect(press).not.toHaveBeenCalled();
  fireEvent.keyDown(reaction, { key: 'Enter' });
  // The field's own handler gets one plain Enter without Shift, so sending stays the business of
  // the field.
  expect(press).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ key: 'Enter', shiftKey: false }));
});

test('whoever has looked into a menu in the middle of a text still sends it with Ctrl+Enter', () => {
  render(
    <>
      <WriteOn />
      <button type="button" aria-haspopup="menu">
        Priority
      </button>
      {description}
    </>,
  );
  const field = screen.getByLabelText('Description');
  const opener = screen.getByText('Priority');
  field.focus();
  fireEvent.input(field);
  fireEvent.pointerDown(opener);
  opener.focus();
  // Ctrl+Enter is tried first and passes unused, for whatever sends the text. The plain Enter
  // after it is used up, since it ends a line and must not open the menu.
  const press = (held: object) => fireEvent.keyDown(opener, { key: 'Enter', ...held });
  // `fireEvent` returns false for a key that was used.
  expect([press({ ctrlKey: true }), press({})]).toEqual([true, false]);
});

test('one Escape leads from a search back to a sentence, and a second one for good measure does not leave that', () => {
  const heard = vi.fn();
  render(
    <>
      <WriteOn />
      <textarea aria-label="Description" defaultValue="Bring" onKeyDown={heard} />
      <button type="button">Menu</button>
      <input type="search" aria-label="Search" />
    </>,
  );
  const [field, search] = [
    screen.getByLabelText('Description'),
    screen.getByLabelText<HTMLInputElement>('Search'),
  ];
  // The search is emptied between press and release, and each half goes to whatever has the focus
  // at that moment, because the focus may move in between.
  const pressEscape = () => {
    fireEvent.keyDown(document.activeElement ?? field, { key: 'Escape' });
    // Its own handler empties it.
    search.value = '';
    fireEvent.keyUp(document.activeElement ?? field, { key: 'Escape' });
  };
  // Each pair is the place before the search and the place where Escape must leave the focus.
  // Coming from the button there is no sentence to return to, so the search keeps it.
  for (const [place, left] of [
    [screen.getByText('Menu'), search],
    [field, field],
  ] as const) {
    place.focus();
    search.focus();
    search.value = 'ladder';
    pressEscape();
    expect(document.activeElement).toBe(left);
  }
  // The focus is in the description by now. This further Escape must not reach its handler, which
  // could close what the text stands in.
  pressEscape();
  expect(heard).not.toHaveBeenCalled();
});
