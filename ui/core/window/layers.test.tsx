/*
 * Checks who gets a key and where the focus goes while drawers, menus, dialogs and panels lie over
 * each other. Some tests render the real controls and press keys as a user would; others call
 * `openLayer` by hand, to set the order of blur, close and focus exactly. The layers are kept by
 * their module and not by a component, so each test has to end what it opened. Focus that is given
 * back is waited for, as it need not be there when the layer closes.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Dialog, DialogTitle, Menu, MenuItem, SideDrawer } from '../controls';
import { isAnythingOpen, leftField, openLayer, useLayer } from './layers';
import { forgetTyped, typeAhead } from './typed-ahead';

/**
 * Stands for the keys of the screen below: it listens on the window, where a key arrives only if
 * no layer has kept it.
 */
const screenKey = vi.fn();
beforeEach(() => window.addEventListener('keydown', screenKey));
afterEach(() => {
  cleanup();
  window.removeEventListener('keydown', screenKey);
  screenKey.mockReset();
});

function Panel({ onClose }: { onClose(): void }) {
  // It is a layer for as long as it is mounted, so `onClose` has to unmount it.
  useLayer(true, onClose);
  return <aside>Panel</aside>;
}

/** A drawer, a menu in it, a dialog opened from the menu, and a panel of a screen's own above them all. */
function Screen() {
  const [open, setOpen] = useState<string[]>([]);
  const show = (name: string) => setOpen((all) => [...all, name]);
  // Takes away its own name alone, so a layer that closes out of turn would leave the others open
  // and the test would show it.
  const close = (name: string) => () => setOpen((all) => all.filter((one) => one !== name));
  return (
    <>
      <button type="button" onClick={() => show('drawer')}>
        Open
      </button>
      <SideDrawer open={open.includes('drawer')} onClose={close('drawer')} title="Drawer">
        <Menu trigger={<button type="button">Actions</button>}>
          <MenuItem keys="1" onSelect={() => show('dialog')}>
            Edit
          </MenuItem>
        </Menu>
      </SideDrawer>
      <Dialog open={open.includes('dialog')} onClose={close('dialog')}>
        <DialogTitle>Dialog</DialogTitle>
        <button type="button" onClick={() => show('panel')}>
          Details
        </button>
      </Dialog>
      {open.includes('panel') && <Panel onClose={close('panel')} />}
    </>
  );
}

/**
 * Names what is open in the order of this list, not of opening; "Edit" stands for the menu. Each
 * text may be there once at most, since `queryByText` throws when it finds several.
 */
const shown = () =>
  ['Drawer', 'Edit', 'Dialog', 'Panel'].filter((text) => screen.queryByText(text) !== null).join(' ');

it('closes one layer with each Escape, the topmost first, and keeps the key from the screen', async () => {
  const user = userEvent.setup();
  render(<Screen />);
  await user.click(screen.getByText('Open'));
  await user.click(screen.getByText('Actions'));
  expect(shown()).toBe('Drawer Edit');
  await user.keyboard('{Escape}');
  expect(shown()).toBe('Drawer');

  await user.click(screen.getByText('Actions'));
  // The key chooses the item, which opens the dialog and puts the menu away: "Edit" is missing
  // from what is expected below.
  await user.keyboard('1');
  await user.click(screen.getByText('Details'));
  // Only the Escapes that follow are to be counted, not the keys pressed so far.
  screenKey.mockReset();
  // What is left after each press. Three layers are open at first, so the panel goes, then the
  // dialog, then the drawer.
  for (const left of ['Drawer Dialog', 'Drawer', '']) {
    expect(isAnythingOpen()).toBe(true);
    await user.keyboard('{Escape}');
    expect(shown()).toBe(left);
  }
  expect(isAnythingOpen()).toBe(false);
  expect(screenKey).not.toHaveBeenCalled();
  // With nothing left to close, the same key reaches the screen.
  await user.keyboard('{Escape}');
  expect(screenKey).toHaveBeenCalledOnce();
});

it('counts no field as open that Escape leaves, and has it leave the key to another one', () => {
  const close = vi.fn(() => false);
  // Opened beside the work and with a `close` that returns false, it hears the Escape, and so does
  // the screen: one call each.
  const end = openLayer(close, null, 'beside');
  expect(isAnythingOpen()).toBe(false);
  fireEvent.keyDown(document.body, { key: 'Escape' });
  expect([close.mock.calls.length, screenKey.mock.calls.length]).toEqual([1, 1]);
  // `cleanup` unmounts components only. A layer opened by hand would stay for the next tests.
  end();
});

it('gives the focus back to the button of the menu from which a dialog was opened', async () => {
  const user = userEvent.setup();
  render(<Screen />);
  await user.click(screen.getByText('Open'));
  await user.click(screen.getByText('Actions'));
  await user.keyboard('1');
  await user.keyboard('{Escape}');
  // The item that was chosen has gone with its menu, so the focus goes to the button that opened
  // the menu.
  await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByText('Actions')));
});

it('gives the focus to the row when its tools, from which a dialog was opened, are put away', async () => {
  const row = (tools: boolean, open: boolean) => (
    <main tabIndex={-1}>
      <article tabIndex={-1}>{tools && <button type="button">Forward</button>}</article>
      <Dialog open={open} onClose={() => {}}>
        <DialogTitle>Forward</DialogTitle>
        <input autoFocus />
      </Dialog>
    </main>
  );
  const { rerender } = render(row(true, false));
  await userEvent.click(screen.getByRole('button'));
  // The order matters: the dialog opens while its button is there, the button goes under the open
  // dialog, and only then does the dialog close. The nearest element around the button that can
  // take the focus is the article.
  rerender(row(true, true));
  rerender(row(false, true));
  rerender(row(false, false));
  await vi.waitFor(() => expect(document.activeElement?.tagName).toBe('ARTICLE'));
});

/** Goes with the action that its dialog asks about. */
function Row() {
  const [isAsking, setAsking] = useState(false);
  const [isThere, setThere] = useState(true);
  return (
    <main tabIndex={-1}>
      {isThere && (
        <button type="button" onClick={() => setAsking(true)}>
          Delete…
        </button>
      )}
      <Dialog open={isAsking} onClose={() => setAsking(false)}>
        <DialogTitle>Delete it?</DialogTitle>
        <button
          type="button"
          onClick={() => {
            // React renders both changes together, so the button is already gone when the dialog
            // gives the focus back.
            setThere(false);
            setAsking(false);
          }}
        >
          Delete
        </button>
      </Dialog>
    </main>
  );
}

it('gives a text back with nothing selected: the next letter would replace a line that was only copied', async () => {
  render(<textarea aria-label="Note" defaultValue="Two ladders, one rope" />);
  const note = screen.getByLabelText<HTMLTextAreaElement>('Note');
  note.focus();
  const close = openLayer(vi.fn());
  // Selects "Two ladders", which is 11 characters. The caret comes back at the end of that
  // selection, neither at the start nor at the end of the text.
  note.setSelectionRange(0, 11);
  note.blur();
  close();
  await vi.waitFor(() => expect(document.activeElement).toBe(note));
  expect([note.selectionStart, note.selectionEnd]).toEqual([11, 11]);
});

it('goes on in the work when the button that opened a dialog went with what it belonged to', async () => {
  render(<Row />);
  await userEvent.click(screen.getByText('Delete…'));
  await userEvent.click(screen.getByText('Delete'));
  // Nothing between the lost button and `main` can take the focus, so it goes that far up.
  await vi.waitFor(() => expect(document.activeElement?.tagName).toBe('MAIN'));
});

it.each([
  ['a key that is held', { repeat: true }],
  ['a key that ends the composing of a word', { isComposing: true }],
])('closes nothing for %s', (_, details) => {
  const close = vi.fn();
  render(<Panel onClose={close} />);
  fireEvent.keyDown(document.body, { key: 'Escape', ...details });
  expect(close).not.toHaveBeenCalled();
});

it('leaves all keys to whoever composes a word', () => {
  const act = vi.fn();
  render(<input onKeyDown={act} />);
  const field = screen.getByRole('textbox');
  for (const key of ['Enter', 'Escape', 'ArrowDown']) fireEvent.keyDown(field, { key, isComposing: true });
  // As Safari says that Enter has ended the word.
  fireEvent.keyDown(field, { key: 'Enter', keyCode: 229 });
  // Not even the field's own handler hears them, so they are stopped before React hands them out.
  expect(act).not.toHaveBeenCalled();
  // The same key without a sign of composing arrives, which proves that the handler works.
  fireEvent.keyDown(field, { key: 'Enter' });
  expect(act).toHaveBeenCalledOnce();
});

it.each([
  ['at once', false],
  ['while the first one still has the focus', true],
])(
  'gives the focus back to the field over which one panel took the place of another %s',
  async (_, isSlow) => {
    render(
      <>
        <textarea />
        <button type="button">Close</button>
      </>,
    );
    const field = screen.getByRole('textbox');
    const button = screen.getByRole('button');
    // Lets timers without a delay run, such as one that would give the focus back between the two
    // panels.
    const aTick = () => new Promise((done) => setTimeout(done));
    field.focus();
    const endCall = openLayer(() => {});
    if (isSlow) button.focus();
    else field.blur();
    // The first panel closes either with the focus nowhere or with it still on the button. In both
    // cases the next one opens when the field has no focus, and the field must be remembered
    // across the two.
    endCall();
    if (isSlow) await aTick();
    button.blur();
    const endNext = openLayer(() => {});
    button.focus();
    await aTick();
    button.blur();
    endNext();
    await vi.waitFor(() => expect(document.activeElement).toBe(field));
  },
);

it('whoever is led to a field finds no menu in the way, and what is being written stays', async () => {
  const user = userEvent.setup();
  render(<Screen />);
  await user.click(screen.getByText('Open'));
  await user.click(screen.getByText('Actions'));
  // Called outside of React's events, so `act` has the menu's closing rendered before `shown`
  // reads the page. The drawer may hold something half written and stays.
  act(typeAhead);
  expect(shown()).toBe('Drawer');
  forgetTyped();
});

it('knows the field that was left for another one that has gone since, as with a dialog', () => {
  const { rerender } = render([<textarea key="text" />, <input key="search" type="search" />]);
  const text = screen.getByRole('textbox');
  text.focus();
  screen.getByRole('searchbox').focus();
  screen.getByRole('searchbox').blur();
  expect(leftField()).toBe(screen.getByRole('searchbox'));
  // The key keeps the same textarea in the page while the search goes, so the field left before it
  // counts again.
  rerender([<textarea key="text" />]);
  expect(leftField()).toBe(text);
});

it.each([
  ['that text', 'Message', true],
  ['a button beside it', 'Send', true],
  ['another field', 'Search', false],
  ['a dialog', 'Close', false],
])('an undo from %s (%s) takes words of a message back: %s', (_, from, isUndone) => {
  render(
    <>
      <textarea aria-label="Message" />
      <button type="button">Send</button>
      <input aria-label="Search" />
      <div role="dialog">
        <button type="button">Close</button>
      </div>
    </>,
  );
  // Fields are found by their label and buttons by their text.
  (screen.queryByLabelText(from) ?? screen.getByText(from)).focus();
  // It has to be cancelable: `dispatchEvent` returns false only if a listener has prevented it,
  // and that is how a refused undo shows.
  const undo = new InputEvent('beforeinput', { inputType: 'historyUndo', bubbles: true, cancelable: true });
  expect(screen.getByLabelText('Message').dispatchEvent(undo)).toBe(isUndone);
});
