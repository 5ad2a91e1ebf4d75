/*
 * Presses keys on a small page and checks what they led to: paths given to the router and names of
 * command events, both gathered in `done`. The setup listens for the event of every command and
 * renders `Page`, whose hook turns the shortcuts on. After the plain mapping come the cases where
 * a shortcut must hold back: while text is written, when a control has used the key, while it is
 * held down, and beneath a dialog. The list of shortcuts is tested above the same page.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { Menu } from '../../core/controls';
import { listen } from '../../core/events';
import { openLayer } from '../../core/window/layers';
import { setRouter } from '../../core/window/navigation';
import { forgetTyped } from '../../core/window/typed-ahead';
import { KeyboardShortcutsModal } from './KeyboardShortcutsModal';
import { COMMANDS } from './shortcuts';
import { useKeyboardShortcuts } from './use-keyboard-shortcuts';

/** What the keys have led to: pages and commands. */
let done: string[];
let stop: (() => void)[];

function Page() {
  useKeyboardShortcuts();
  return (
    <>
      <button type="button">Button</button>
      <input type="checkbox" aria-label="Box" />
      <textarea aria-label="Message" />
    </>
  );
}

/**
 * Owns the open state, so that `onClose` really takes the dialog away and a test can look for its
 * absence.
 */
function OpenList() {
  const [isOpen, setOpen] = useState(true);
  return <KeyboardShortcutsModal isOpen={isOpen} onClose={() => setOpen(false)} />;
}

beforeEach(() => {
  done = [];
  setRouter({ navigate: (path) => done.push(path) });
  stop = COMMANDS.map(({ event }) => listen(event, () => done.push(event)));
  render(<Page />);
});
afterEach(() => {
  // A page left over from an earlier test would answer the same keys, and letters still waiting
  // could reach the next test's field.
  cleanup();
  forgetTyped();
  for (const end of stop) end();
});

const ctrl = { ctrlKey: true };
const alt = { altKey: true };

// `code` is the place of a key and `key` the character it gives; the rows set both because they
// can disagree. One more modifier makes another combination: Ctrl+Shift+F and Ctrl+Alt+1 lead
// nowhere.
test.each([
  [{ ...ctrl, code: 'KeyF', key: 'f' }, 'keyboard-search'],
  [{ ...ctrl, code: 'KeyK', key: 'k' }, 'keyboard-quick-actions'],
  [{ ...ctrl, code: 'Slash', key: '/' }, 'keyboard-show-shortcuts'],
  [{ ...ctrl, code: 'BracketLeft', key: '[' }, 'keyboard-go-back'],
  [{ ...alt, code: 'ArrowDown', key: 'ArrowDown' }, 'keyboard-navigate-down'],
  [{ code: 'Escape', key: 'Escape' }, 'keyboard-close-modals'],
  // As macOS types it, and a French keyboard.
  [{ ...alt, code: 'Digit1', key: '¡' }, '/'],
  [{ ...alt, code: 'Digit5', key: '(' }, '/calendar'],
  // A German keyboard has its plus where others have the bracket: that is zooming.
  [{ ...ctrl, code: 'BracketRight', key: '+' }, undefined],
  [{ ...ctrl, shiftKey: true, code: 'KeyF', key: 'F' }, undefined],
  [{ ...ctrl, ...alt, code: 'Digit1', key: '1' }, undefined],
  [{ code: 'KeyF', key: 'f' }, undefined],
])('%o leads to %s', (keys, outcome) => {
  fireEvent.keyDown(screen.getByRole('button'), keys);
  expect(done).toEqual(outcome ? [outcome] : []);
});

// ArrowDown on a focused menu button commonly opens the menu. With Alt it belongs to the shortcut
// alone, so the test checks both the event and that no menu appeared.
test('"Next chat" opens no menu whose button has the focus', () => {
  render(<Menu trigger={<button type="button">Mute</button>}>{null}</Menu>);
  fireEvent.keyDown(screen.getByText('Mute'), { ...alt, code: 'ArrowDown', key: 'ArrowDown' });
  expect(done).toEqual(['keyboard-navigate-down']);
  expect(screen.queryByRole('menu')).toBeNull();
});

test('an open chat has the focus in its message field, which is no text while it is empty', () => {
  const page = { ...alt, code: 'Digit2', key: '2' };
  // The same key goes to two fields. The empty one lets it change the page, the one with "Hello"
  // does not, so "/chat" is recorded once.
  for (const text of ['', 'Hello'])
    fireEvent.keyDown(
      render(<div data-chat-input="true">{text}</div>).container.children[0] as Element,
      page,
    );
  expect(done).toEqual(['/chat']);
});

test('a letter that comes before the chat is drawn waits for its field', () => {
  // Going to the chat is what makes the page wait for typing. `fireEvent` returns false once a
  // handler has prevented the default, which is how the test sees that the letter was taken.
  fireEvent.keyDown(screen.getByRole('button'), { ...alt, code: 'Digit2', key: '2' });
  // It was used.
  expect(fireEvent.keyDown(document.body, { code: 'KeyH', key: 'H' })).toBe(false);
});

test('while somebody types, only the keys act that no text needs', () => {
  // Six keys, four outcomes: Ctrl+K and Alt+2 do nothing while the focus is in a text field.
  const keys = [
    { ...ctrl, code: 'KeyF' },
    { ...ctrl, code: 'KeyK' },
    { ...ctrl, code: 'Enter' },
    { ...alt, code: 'Digit2' },
    { ...alt, code: 'ArrowUp' },
    { code: 'Escape' },
  ];
  for (const one of keys) fireEvent.keyDown(screen.getByLabelText('Message'), one);
  expect(done).toEqual([
    'keyboard-search',
    'keyboard-submit',
    'keyboard-navigate-up',
    'keyboard-close-modals',
  ]);
  // A checkbox is an input too, but nobody writes in it, so the page shortcut acts and adds the
  // fifth outcome.
  fireEvent.keyDown(screen.getByLabelText('Box'), { ...alt, code: 'Digit2' });
  expect(done).toHaveLength(5);
});

test('a key that a control has used, or that is held down, does nothing more', () => {
  const message = screen.getByLabelText('Message');
  // Plays a control that uses the key itself: the shortcuts must notice the prevented default and
  // leave Ctrl+Enter alone.
  message.addEventListener('keydown', (event) => event.preventDefault());
  fireEvent.keyDown(message, { ...ctrl, code: 'Enter' });
  // `repeat` marks the events that follow while a key is held down; acting on them would open the
  // search again and again.
  fireEvent.keyDown(screen.getByRole('button'), { ...ctrl, code: 'KeyF', repeat: true });
  expect(done).toEqual([]);
});

test('nothing acts beneath a dialog, and the list of shortcuts closes by the key that opens it', () => {
  // An open layer is enough to silence pages and commands. It is closed before the list is
  // rendered, so that the list is the only thing on top.
  const close = openLayer(() => {});
  for (const keys of [
    { ...alt, code: 'Digit2' },
    { ...ctrl, code: 'Enter' },
  ])
    fireEvent.keyDown(document.body, keys);
  close();
  render(<OpenList />);
  // The list handles its own key. `done` stays empty, which shows that the page below did not hear
  // the shortcut as well.
  fireEvent.keyDown(screen.getByRole('dialog'), { ...ctrl, code: 'Slash' });
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(done).toEqual([]);
});

test.each([['m'], [' ']])(
  'a sentence goes on below the list of shortcuts, which closes by its key "%s"',
  async (key) => {
    // Adds the text to whichever element has the focus, so the letters arrive only if the message
    // field has it back by then.
    document.execCommand = (_, __, text = '') => {
      (document.activeElement as HTMLTextAreaElement).value += text;
      return true;
    };
    // The function was assigned directly, so it has to be deleted by hand or it would stay for
    // later tests.
    onTestFinished(() => void Reflect.deleteProperty(document, 'execCommand'));
    const message = screen.getByLabelText<HTMLTextAreaElement>('Message');
    message.focus();
    fireEvent.input(message, { target: { value: 'Bring' } });
    render(<OpenList />);
    // The first key closes the list and the second follows at once, so the target is looked up
    // anew for each. Both letters must arrive, in order: "Bring" and "m" and "i" give "Bringmi".
    for (const typed of [key, 'i'])
      fireEvent.keyDown(document.activeElement ?? document.body, { key: typed });
    await vi.waitFor(() => expect(message.value).toBe(`Bring${key}i`));
    expect(screen.queryByRole('dialog')).toBeNull();
  },
);
