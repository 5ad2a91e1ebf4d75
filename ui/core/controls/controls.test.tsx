/*
 * Renders the controls and uses them as a person would, checking where focus and typed text end up
 * as well as which callbacks run. Several tests combine controls with the window modules that
 * handle double clicks and typing ahead, because the behaviour only shows when they work together.
 * The page is cleaned after each test, while listeners and replaced document methods are undone by
 * the tests that set them up.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { keepDoubleClicksTogether } from '../window/second-press';
import { forgetTyped, typeAhead } from '../window/typed-ahead';
import { WriteOn } from '../window/WriteOn';
import { Button } from './Button';
import { cn } from './cn';
import { Dialog, DialogTitle, reachByKeyboard } from './Dialog';
import { Input } from './Fields';
import { getInitials } from './initials';
import { Menu, MenuItem } from './Menu';
import { Popover, PopoverContent, PopoverTrigger } from './Popover';

afterEach(cleanup);

// Names such as panel exist only in the theme: a merger that did not know them would keep both
// widths. Size and colour are separate groups, so text-2xs replaces text-base but leaves text-ink.
it.each([
  ['w-panel px-3', 'w-panel-wide', 'px-3 w-panel-wide'],
  ['h-head text-base text-ink', 'h-10 text-2xs', 'text-ink h-10 text-2xs'],
  ['z-menu animate-rise', 'z-dialog animate-none', 'z-dialog animate-none'],
])('lets the classes of the caller win: %s, then %s', (own, given, joined) => {
  expect(cn(own, given)).toBe(joined);
});

it('takes no press while it works, not even from a form’s Enter key, and keeps the focus', async () => {
  const user = userEvent.setup();
  const submit = vi.fn((event) => event.preventDefault());
  const form = (working: boolean) => (
    <form onSubmit={submit}>
      <input aria-label="Name" />
      <Button type="submit" working={working}>
        Save
      </Button>
    </form>
  );
  const { rerender } = render(form(false));
  await user.click(screen.getByText('Save'));
  rerender(form(true));
  expect(document.activeElement?.textContent).toBe('Save');
  await user.keyboard('{Enter}');
  // Enter in a field submits through the form's submit button, a second way in besides pressing
  // the focused button. Only the click made before the work began may count.
  await user.type(screen.getByLabelText('Name'), '{Enter}');
  expect(submit).toHaveBeenCalledOnce();
});

it('shows the lines of a text apart in a field that has only one', () => {
  // A single-line field drops line breaks, which would run the words together as "Quay 12Ardle";
  // the pair \r\n has to become one blank, not two.
  render(<Input readOnly value={'Quay 12\r\nArdle'} />);
  expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('Quay 12 Ardle');
});

it.each([
  [false, 1],
  [true, 0],
])('closes a dialog for somebody who is led elsewhere, unless it stays: %s', (stays, times) => {
  const close = vi.fn();
  render(
    <Dialog open stays={stays} onClose={close}>
      <DialogTitle>News</DialogTitle>
    </Dialog>,
  );
  typeAhead();
  // Compares the whole list of calls, [[true]] or [], so that both the number of calls and the
  // argument count.
  expect(close.mock.calls).toEqual(Array(times).fill([true]));
  forgetTyped();
});

it('leaves what stands in a dialog to the next letter, which goes on after it', async () => {
  render(
    <Dialog open onClose={() => {}}>
      <DialogTitle>Schedule Meeting</DialogTitle>
      <input aria-label="Title" defaultValue="River" />
    </Dialog>,
  );
  // Nothing is clicked first: the letters must reach the field by themselves, with the caret
  // behind "River". Were the text selected, they would replace it.
  await userEvent.keyboard(' board');
  expect(screen.getByLabelText<HTMLInputElement>('Title').value).toBe('River board');
});

/**
 * Stands at the same place in each render of a test, so React keeps the popover's state when a
 * dialog appears beside it.
 */
const SEARCH = (
  <Popover>
    <PopoverTrigger>
      <button type="button">Add Participants</button>
    </PopoverTrigger>
    <PopoverContent>
      <input aria-label="Search people" />
    </PopoverContent>
  </Popover>
);

it('opens a popover at a double click, and has what is typed next there', async () => {
  const user = userEvent.setup();
  // Starts the handling now and hands the function it returns to the runner, which calls it when
  // the test ends. Without the handling, the second click could close what the first had opened.
  onTestFinished(keepDoubleClicksTogether());
  render(SEARCH);
  await user.dblClick(screen.getByText('Add Participants'));
  await user.keyboard('Hana');
  expect(screen.getByLabelText<HTMLInputElement>('Search people').value).toBe('Hana');
});

it('keeps what is looked up in a popover for whoever is called away from it', async () => {
  const popover = (isCalled: boolean) => (
    <>
      {SEARCH}
      <Dialog open={isCalled} onClose={() => {}}>
        <DialogTitle>Incoming call</DialogTitle>
        <button type="button">Accept</button>
      </Dialog>
    </>
  );
  const { rerender } = render(popover(false));
  await userEvent.click(screen.getByText('Add Participants'));
  await userEvent.keyboard('Ha');
  rerender(popover(true));
  expect(document.activeElement?.textContent).toBe('Accept');
  rerender(popover(false));
  // The field is uncontrolled, so its text lives only in the DOM element; finding "Ha" shows that
  // the popover was never unmounted during the call.
  expect(screen.getByLabelText<HTMLInputElement>('Search people').value).toBe('Ha');
});

it('keeps a menu open that a double click on its icon has opened', async () => {
  const user = userEvent.setup();
  onTestFinished(keepDoubleClicksTogether());
  // The clicks land on the drawing inside the button, not on the button itself.
  const icon = <svg aria-label="Status" />;
  render(
    <Menu trigger={<button type="button">{icon}</button>}>
      <MenuItem onSelect={() => {}}>Done</MenuItem>
    </Menu>,
  );
  await user.dblClick(screen.getByLabelText('Status'));
  // Throws when there is no such entry, so the query is the whole check.
  screen.getByRole('menuitem', { name: 'Done' });
});

it('chooses nothing by the blanks between words that look for an entry of a menu', async () => {
  const user = userEvent.setup();
  const pin = vi.fn();
  render(
    <Menu trigger={<button type="button">More</button>}>
      <MenuItem onSelect={pin}>Pin</MenuItem>
    </Menu>,
  );
  await user.click(screen.getByText('More'));
  await user.keyboard('p');
  await vi.waitFor(() => expect(document.activeElement?.textContent).toContain('Pin'));
  // Pin has the focus by now, where a blank would normally choose it; this text has two. The Enter
  // afterwards shows that the menu is still open with Pin focused.
  await user.keyboard('lease ring twice');
  expect(pin).not.toHaveBeenCalled();
  await user.keyboard('{Enter}');
  expect(pin).toHaveBeenCalledOnce();
});

it('leads a sentence that goes on over an open menu back to its text, where a digit chooses nothing', async () => {
  const user = userEvent.setup();
  const choose = vi.fn();
  // What was typed in the menu comes behind the letter that gave it away.
  document.execCommand = (_, __, words = '') => {
    (document.activeElement as HTMLTextAreaElement).value += words;
    return true;
  };
  // Removes the replacement from the document object, so that later tests do not write through it.
  onTestFinished(() => void Reflect.deleteProperty(document, 'execCommand'));
  render(
    <>
      <WriteOn />
      <textarea aria-label="Comment" />
      <Menu trigger={<button type="button">Status</button>}>
        <MenuItem keys="2" onSelect={choose}>
          Todo
        </MenuItem>
      </Menu>
    </>,
  );
  const comment = screen.getByLabelText<HTMLTextAreaElement>('Comment');
  await user.type(comment, 'Ready ');
  await user.click(screen.getByText('Status'));
  await user.keyboard('at 2');
  expect([comment.value, choose.mock.calls]).toEqual(['Ready at 2', []]);
});

it('lets the keyboard reach a text in a dialog, if it scrolls', async () => {
  const height = vi.spyOn(HTMLElement.prototype, 'scrollHeight', 'get');
  const reached: (string | null | undefined)[] = [];
  // The mocked getter answers for each element alike. At 0 pixels nothing overflows and the button
  // gets the focus; at 9000 the paragraph, which stands before it, becomes reachable and gets it
  // first.
  for (const pixels of [0, 9000]) {
    height.mockReturnValue(pixels);
    render(
      <Dialog open onClose={() => {}}>
        <DialogTitle>News</DialogTitle>
        <p ref={reachByKeyboard}>A text</p>
        <button type="button">OK</button>
      </Dialog>,
    );
    reached.push(document.activeElement?.textContent);
    cleanup();
  }
  expect(reached).toEqual(['OK', 'A text']);
});

// Two or more words give the first letters of the first and the last, one word gives its first two
// letters, and a leading sign is skipped. Blank and missing names give a question mark.
it.each([
  ['team alpha', 'TA'],
  ['ops', 'OP'],
  ['  ', '?'],
  [null, '?'],
  ['123 456', '14'],
  ['@ops desk', 'OD'],
  ['north east region', 'NR'],
])('shortens the name %s to %s', (name, initials) => {
  expect(getInitials(name)).toBe(initials);
});
