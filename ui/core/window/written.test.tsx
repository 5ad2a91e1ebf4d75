/*
 * Checks that whoever comes back to a half-written text finds the same field, words and caret, and
 * is not led to one that was sent, finished or left on another screen. A small form is usually
 * drawn, written in and unmounted, then drawn anew: its fields are new elements by then, known by
 * what `visits` holds. That map belongs to the module and outlasts an unmount, so a reload is
 * played by `pagehide`, `vi.resetModules()` and a fresh import. Presses and keys are real DOM
 * events, since the listeners of `written.ts` sit on the window.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { type ReactNode, useState } from 'react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { useKeptForm } from '../session/use-kept-form';
import { GoOnAfterRestart } from './GoOnAfterRestart';
import { typeOnWhereLeft, useGoOn } from './go-on';
import { forgetTyped, typeAhead } from './typed-ahead';
import { WriteOn } from './WriteOn';
import { forgetField, halfWrittenField, isWrittenAfter, noteField } from './written';

/**
 * Timers without a delay that were set before this one have run when it resolves, so a focus that
 * is put off until then can be checked.
 */
const passTask = () => new Promise((done) => setTimeout(done));

const BEGUN = { name: 'Harbour authority', notes: '' };

/**
 * Notes are the text that is kept. Address has no value of its own and is empty again at each new
 * mount, so it can be told by its name alone.
 */
function Invoice() {
  const { form, change, forget } = useKeptForm(
    'test_invoice',
    () => BEGUN,
    ({ notes }) => notes !== '',
  );
  return (
    <form>
      <input aria-label="Name" value={form.name} readOnly />
      <input aria-label="Address" />
      <textarea
        aria-label="Notes"
        value={form.notes}
        onChange={(event) => change({ notes: event.currentTarget.value })}
      />
      <button type="button" onClick={forget}>
        Send
      </button>
    </form>
  );
}

// A visit is looked for by the path it was made on, and some tests end on `/settings`: without
// this the next one would begin there.
beforeEach(() => history.replaceState({}, '', '/invoicing'));
afterEach(() => {
  cleanup();
  forgetTyped();
  localStorage.clear();
});

/** What happens before the screen opens again, and whether the next key finds the field. */
test.each<[what: string, happens: () => void, isFound: boolean]>([
  ['left a text half-written', () => {}, true],
  ['sent it', () => fireEvent.click(screen.getByText('Send')), false],
  ['goes to another screen', () => history.replaceState({}, '', '/settings'), false],
])('whoever has %s and comes to a screen writes on there', (_, happens, isFound) => {
  const { unmount } = render(<Invoice />);
  const notes = screen.getByLabelText('Notes');
  notes.focus();
  fireEvent.change(notes, { target: { value: 'The second workshop' } });
  happens();
  unmount();

  render(
    <>
      <WriteOn />
      <a href="#invoice">Invoice</a>
      <Invoice />
    </>,
  );
  const link = screen.getByText('Invoice');
  link.focus();
  fireEvent.pointerDown(link);
  fireEvent.keyDown(link, { key: ' ' });
  const field = screen.getByLabelText<HTMLTextAreaElement>('Notes');
  // 19 is the length of "The second workshop", so the caret has to be at its end. Where the field
  // must not be found, its caret is of no interest and any number will do.
  expect([document.activeElement === field, field.selectionStart]).toEqual([
    isFound,
    isFound ? 19 : expect.any(Number),
  ]);
});

/** Its notice leads away, and takes along what was typed for the notes. */
function WithNotice() {
  const [isOpen, setOpen] = useState(true);
  // The words and the closing come from one press, so the form may be gone before it was ever
  // drawn with them. Keeping them must not wait for another render.
  const leave = () => {
    fireEvent.change(screen.getByLabelText('Notes'), { target: { value: 'The second workshop' } });
    setOpen(false);
  };
  return (
    <>
      {isOpen && <Invoice />}
      <button type="button" onClick={leave}>
        Notice
      </button>
    </>
  );
}

test('what is written by the press that closes its form is there at the next opening', () => {
  render(<WithNotice />);
  fireEvent.click(screen.getByText('Notice'));
  render(<Invoice />);
  expect(screen.getByLabelText<HTMLTextAreaElement>('Notes').value).toBe('The second workshop');
});

test('whoever opens a half-written dialog from another screen goes on where they were in it', () => {
  const dialog = (
    <div role="dialog">
      <Invoice />
    </div>
  );
  const { unmount } = render(dialog);
  const notes = screen.getByLabelText<HTMLTextAreaElement>('Notes');
  notes.focus();
  fireEvent.change(notes, { target: { value: 'The second workshop' } });
  notes.setSelectionRange(10, 10);
  // Moving the caret by code makes no visit. The press does: its listener writes the visit anew
  // with the caret as it stands, at 10, right after "The second".
  fireEvent.click(notes);
  unmount();
  history.replaceState({}, '', '/settings');
  render(dialog);
  // The path is `/settings` by now, but the visit was made on `/invoicing`. It is found because
  // both the panel and the visit are in a dialog, for which the path does not count.
  const field = halfWrittenField(screen.getByRole('dialog'));
  field?.focus();
  expect(field).toBe(screen.getByLabelText('Notes'));
  expect((field as HTMLTextAreaElement).selectionStart).toBe(10);
  // What is typed on the screen itself is not meant for it.
  expect(halfWrittenField()).toBeUndefined();
});

test('whoever has left a half-written dialog in an empty field begins another one with its first field', () => {
  const dialog = (title: string, form: ReactNode) => (
    <div role="dialog">
      <h2>{title}</h2>
      {form}
    </div>
  );
  const { rerender } = render(dialog('New invoice', <Invoice />));
  const notes = screen.getByLabelText('Notes');
  notes.focus();
  fireEvent.change(notes, { target: { value: 'The second workshop' } });
  fireEvent.click(screen.getByLabelText('Address'));
  // The press replaces the visit to Notes, as a form has one place for all its fields. The new one
  // has no words, yet it counts as begun in a panel because it takes over that the form is unsent.
  expect(halfWrittenField(screen.getByRole('dialog'))).toBe(screen.getByLabelText('Address'));
  // This Address is empty as well, and only the title differs. That is part of the name of a field
  // in a dialog, so "New invoice" and "New client" keep the two apart.
  rerender(dialog('New client', <input aria-label="Address" />));
  expect(halfWrittenField(screen.getByRole('dialog'))).toBeUndefined();
});

test('a page that is loaded anew knows in which field somebody was writing', async () => {
  render(<Invoice />);
  const notes = screen.getByLabelText('Notes');
  notes.focus();
  // The blanks before the line break and at the end are gone from the text that is compared later.
  // Both are reduced to "Thesecondworkshop" and so still match.
  fireEvent.change(notes, { target: { value: 'The second \nworkshop ' } });
  window.dispatchEvent(new Event('pagehide'));
  // As a description does that was saved.
  fireEvent.change(notes, { target: { value: 'The second\nworkshop' } });
  vi.resetModules();
  const { halfWrittenField } = await import('./written');
  expect(halfWrittenField()).toBe(notes);
});

test('the desktop application knows it after a restart as well', async () => {
  localStorage.setItem('employee', '{}');
  onTestFinished(() => localStorage.clear());
  render(<Invoice />);
  const notes = screen.getByLabelText('Notes');
  notes.focus();
  fireEvent.change(notes, { target: { value: 'The second workshop' } });
  render(<GoOnAfterRestart />);
  window.dispatchEvent(new Event('pagehide'));
  // A reload would find the visits in the storage of the session, which ends with the application.
  // Emptied, it leaves a fresh module with nothing, as the next check shows, until the component
  // brings them back.
  sessionStorage.clear();
  vi.resetModules();
  const { halfWrittenField } = await import('./written');
  expect(halfWrittenField()).toBeUndefined();
  // This has to follow the same reset as the import of `./written` above. After another one the
  // component would get a copy of that module with visits of its own, and the function checked
  // here would not see them.
  const restarted = await import('./GoOnAfterRestart');
  render(<restarted.GoOnAfterRestart />);
  expect(halfWrittenField()).toBe(notes);
});

test('no password is written down', () => {
  render(<input type="password" aria-label="Password" defaultValue="kessock" />);
  // A press is what writes down the words of other fields, and `pagehide` what stores them, so
  // both have to happen before the storage is searched.
  fireEvent.click(screen.getByLabelText('Password'));
  window.dispatchEvent(new Event('pagehide'));
  expect(JSON.stringify(sessionStorage)).not.toContain('kessock');
});

/** The field that a key leads to has the focus before its end. */
const lead = (key: string) => (from: HTMLElement, to: HTMLElement) => {
  // The key goes down in one field and comes up in another. Such a release counts as turning to
  // the second one only for Tab, or for Enter out of a field that is itself remembered; another
  // key would leave the visit where it was.
  fireEvent.keyDown(from, { key });
  to.focus();
  fireEvent.keyUp(to, { key });
};

test.each<[by: string, goOn: (from: HTMLElement, to: HTMLElement) => void]>([
  ['a press', (_, to) => fireEvent.click(to)],
  ['Tab', lead('Tab')],
  ['Enter, as from a title to its description,', lead('Enter')],
])('whoever had gone on by %s to an empty field comes back to that one', async (_, goOn) => {
  const { unmount } = render(<Invoice />);
  const notes = screen.getByLabelText('Notes');
  notes.focus();
  fireEvent.change(notes, { target: { value: 'The second workshop' } });
  goOn(notes, screen.getByLabelText('Address'));
  await passTask();
  unmount();
  const again = render(<Invoice />);
  expect(halfWrittenField()).toBe(screen.getByLabelText('Address'));

  // And from there to the next one, before they are called away once more.
  for (const name of ['Address', 'Notes']) fireEvent.click(screen.getByLabelText(name));
  // Both presses have left a visit, and the newest is tried first, so Notes must win although
  // Address was the field found a moment ago.
  again.unmount();
  render(<Invoice />);
  expect(halfWrittenField()).toBe(screen.getByLabelText('Notes'));
});

function Lines() {
  const { form, change } = useKeptForm(
    'test_lines',
    () => ({ second: 'Site' }),
    ({ second }) => second !== '',
  );
  return (
    <form>
      <input aria-label="Line 1" value="Site visit" readOnly />
      <input
        aria-label="Line 2"
        value={form.second}
        onChange={(event) => change({ second: event.currentTarget.value })}
      />
    </form>
  );
}

test('whoever was writing the second of two lines that say the same comes back to that one', () => {
  const { unmount } = render(<Lines />);
  const second = screen.getByLabelText('Line 2');
  second.focus();
  fireEvent.change(second, { target: { value: 'Site visit' } });
  unmount();
  render(<Lines />);
  expect(halfWrittenField()).toBe(screen.getByLabelText('Line 2'));
});

test('whoever was writing hours with a comma comes back to them, which have a point by then', () => {
  const hours = (text: string) => <input aria-label="Hours" defaultValue={text} />;
  // Points, commas and blanks are left out when texts are compared, so "4,5" and "4.5" are both
  // "45".
  const { unmount } = render(hours('4,5'));
  fireEvent.click(screen.getByLabelText('Hours'));
  unmount();
  render(hours('4.5'));
  expect(halfWrittenField()).toBe(screen.getByLabelText('Hours'));
});

function Screen({ children }: { children: ReactNode }) {
  useGoOn('/invoicing');
  return <main tabIndex={-1}>{children}</main>;
}

test('whoever is led back to a text by a blank has there what they typed before it showed', async () => {
  const write = vi.fn();
  // Stands in for the command that puts text into a field: its third argument is the text, which
  // is collected here and never reaches the field.
  document.execCommand = write;
  render(
    <>
      <WriteOn />
      <button type="button">Row</button>
    </>,
  );
  const { unmount } = render(<Invoice />);
  const notes = screen.getByLabelText('Notes');
  notes.focus();
  fireEvent.change(notes, { target: { value: 'Deliver to' } });
  fireEvent.click(notes);
  unmount();
  const row = screen.getByText('Row');
  fireEvent.pointerDown(row);
  fireEvent.keyDown(row, { key: ' ' });
  // The order is the point: the blank on the row, the way back, then the "1", all before Notes
  // exists again. Both characters have to wait for it and arrive in that order, in however many
  // parts.
  typeOnWhereLeft();
  fireEvent.keyDown(document.body, { key: '1' });
  render(
    <Screen>
      <Invoice />
    </Screen>,
  );
  await vi.waitFor(() => expect(write).toHaveBeenCalled());
  expect(document.activeElement).toBe(screen.getByLabelText('Notes'));
  expect(write.mock.calls.map(([, , part]) => part).join('')).toBe(' 1');
});

/**
 * Forgetting a message that was sent does not remove its visit, as the field is there for the next
 * one. An empty visit takes its place as the newest, ahead of the one to Notes.
 */
function sendMessage(): void {
  screen.getByLabelText('Message').focus();
  noteField('test_message');
  forgetField('test_message');
}

test.each<[how: string, name: string | null, leave: (notes: HTMLElement) => void]>([
  ['in the middle of a text', 'Notes', () => {}],
  ['by a press on a notice', 'Notes', typeAhead],
  ['to look something up', 'Notes', () => screen.getByRole('searchbox').focus()],
  ['once it was finished', null, (notes) => notes.blur()],
  ['for long', null, () => vi.setSystemTime(Date.now() + 3_600_000)],
  ['after they had sent something else beside it', 'Message', sendMessage],
  ['after a press in another field', 'Message', () => fireEvent.click(screen.getByLabelText('Message'))],
])('whoever has left a screen %s has the caret again in the field "%s"', async (_, name, leave) => {
  // Only the date is false, so that an hour can pass at once, well beyond the five minutes of
  // `CALLED_AWAY_MS`, while the timers of `passTask` still run.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  // Drawn apart from the form, so it stays when that is unmounted and can keep the focus. As a
  // search it is never remembered as a field somebody wrote in.
  render(<input type="search" />);
  const { unmount } = render(
    <>
      <Invoice />
      <input aria-label="Message" data-chat-input="true" />
    </>,
  );
  const notes = screen.getByLabelText<HTMLTextAreaElement>('Notes');
  notes.focus();
  fireEvent.change(notes, { target: { value: 'The second workshop' } });
  notes.setSelectionRange(10, 10);
  fireEvent.click(notes);
  await passTask();
  leave(notes);
  await passTask();
  unmount();

  // What it shows has to be loaded first.
  const { rerender } = render(<Screen>Loading</Screen>);
  // The fields come only with this second render. Going back must therefore wait for them and not
  // give up when the screen opens.
  rerender(
    <Screen>
      <Invoice />
      <input aria-label="Message" data-chat-input="true" />
    </Screen>,
  );
  await passTask();
  expect(document.activeElement?.getAttribute('aria-label')).toBe(name);
  if (name === 'Notes') expect(screen.getByLabelText<HTMLTextAreaElement>(name).selectionStart).toBe(10);
});

test('whoever begins a search before their half-written text is there again stays in it', async () => {
  render(<input type="search" />);
  const { unmount } = render(<Invoice />);
  screen.getByLabelText('Notes').focus();
  fireEvent.change(screen.getByLabelText('Notes'), { target: { value: 'The second workshop' } });
  unmount();
  const { rerender } = render(<Screen>Loading</Screen>);
  // The focus moves after the screen has opened and before Notes is there: from then on the search
  // is where they are, and the late field must not take it away.
  screen.getByRole('searchbox').focus();
  rerender(
    <Screen>
      <Invoice />
    </Screen>,
  );
  await passTask();
  expect(document.activeElement).toBe(screen.getByRole('searchbox'));
});

test('begins at the end of a text that is there already, and later where it was left', () => {
  render(<textarea aria-label="Notes" defaultValue="Bring cups" />);
  const field = screen.getByLabelText<HTMLTextAreaElement>('Notes');
  // As in a browser.
  field.setSelectionRange(0, 0);
  field.focus();
  expect(field.selectionStart).toBe('Bring cups'.length);
  // Only the first focus moves the caret to the end. From here on its place is somebody's own
  // choice, even at 0, and coming back must respect it.
  field.setSelectionRange(0, 0);
  field.blur();
  field.focus();
  expect(field.selectionStart).toBe(0);
});

test('whoever makes a field larger by its corner is in it, at its end', () => {
  render(<textarea aria-label="Notes" defaultValue="Bring plates" />);
  const field = screen.getByLabelText<HTMLTextAreaElement>('Notes');
  field.setSelectionRange(0, 0);
  // A simulated click moves no focus by itself, so the listener for presses has to give it to the
  // text area.
  fireEvent.click(field);
  expect([document.activeElement, field.selectionStart]).toEqual([field, 'Bring plates'.length]);
});

test('whoever presses a half-written text that was drawn anew has turned to it, also without a letter', () => {
  const draw = (name: string): HTMLTextAreaElement => {
    const field = document.body.appendChild(document.createElement('textarea'));
    field.setAttribute('aria-label', name);
    field.value = `The ${name}`;
    onTestFinished(() => field.remove());
    return field;
  };
  for (const name of ['reply', 'message']) {
    const field = draw(name);
    field.focus();
    noteField(name);
    field.remove();
  }
  // The message was noted last, so the reply stands before it in the order of visits.
  expect(isWrittenAfter('reply', 'message')).toBe(false);
  // This is a new element with no place of its own. It is matched to the visit "reply" by screen,
  // name and words, and the press moves that visit to the end.
  fireEvent.click(draw('reply'));
  expect(isWrittenAfter('reply', 'message')).toBe(true);
});
