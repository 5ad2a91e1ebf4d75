/*
 * Draws messages into a test page, works them as a person would, by pointer, keys and menu, and
 * checks what is shown and what the handlers were given. Most tests call show with the handlers
 * they need, then openMenu, then choose, since an edit or a deletion starts from the menu. States
 * that last until a server answers are held open by promises that the test settles itself.
 * Unfinished edits outlive the component, so some tests unmount it and draw it again, and a
 * cleanup after each test keeps what was stored from reaching the next.
 */
import { act, fireEvent, render, renderHook, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { forgetTyped } from '../../../core/window/typed-ahead';
import { useWriteOn } from '../../../core/window/use-write-on';
import type { ForwardedFrom } from '../../data/records';
import { MessageRegion } from '../MessageRegion';
import { MessageItem } from './MessageItem';
import type { MessageItemProps } from './types';
import { editKey, keepEdit, useHasEditIn } from './unfinished-edits';

const OWEN = { id: 5, name: 'Owen Treharne', avatar: '' };
const HANA = { id: 12, name: 'Hana Sakamoto', avatar: '' };

const props: MessageItemProps = {
  id: 1,
  sender_id: 5,
  name: 'Owen Treharne',
  time: '9:30 AM',
  message: 'The weir is dry, @12',
  isOwnMessage: true,
  currentUserId: 5,
  currentUserName: 'Owen Treharne',
  groupMembers: [OWEN, HANA],
};
const show = (more: Partial<MessageItemProps> = {}) => render(<MessageItem {...props} {...more} />);
/**
 * The cast hides a null. A message with another id, such as "temp-1", has to be found by its role
 * instead.
 */
const row = (id = 1) => document.querySelector(`[data-message-id="${id}"]`) as HTMLElement;
/**
 * A menu opened at the pointer also lists the entries for which the bar has buttons.
 */
const openMenu = () => fireEvent.contextMenu(row(), { clientX: 10, clientY: 10 });
const choose = (label: string) => fireEvent.click(screen.getByRole('menuitem', { name: label }));
/**
 * A chip's text is its count alone, because the emoji is an image. Two different emojis with the
 * same count look alike here.
 */
const chips = () => screen.queryAllByRole('button', { pressed: true }).map(({ textContent }) => textContent);

/** Something that a test ends when it likes. */
function pending() {
  // The promise runs its function at once, so these two placeholders are replaced before pending
  // returns.
  let end = { keep: () => {}, fail: () => {} };
  const promise = new Promise<void>((keep, reject) => {
    end = { keep, fail: () => reject(new Error('refused')) };
  });
  // The async act waits until the updates that follow the promise are drawn, so a test can check
  // the page right after settle.
  const settle = (how: 'keep' | 'fail') => act(async () => end[how]());
  return { promise, settle };
}

beforeEach(() => {
  // A save that fails on purpose warns in the console.
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});
// This also runs after a test that failed halfway, so that its fake clock and its stored data do
// not reach the next one.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  localStorage.clear();
  forgetTyped();
});

const showTwo = (onReact: MessageItemProps['onReact']) =>
  render(
    <>
      <MessageItem {...props} onReact={onReact} />
      <MessageItem {...props} id={2} onReact={onReact} />
    </>,
  );
/** Which of the two offer their tools. */
const bars = () => [1, 2].filter((id) => row(id).querySelector('[aria-label="More actions"]'));

test('a message that comes under a resting pointer takes the tools from nobody who is at them by keys', () => {
  vi.useFakeTimers();
  showTwo(vi.fn());
  act(() => row(1).focus());
  // Tells where the pointer rests before any message comes under it.
  fireEvent.pointerMove(document.body, { clientX: 5 });
  for (const [clientX, shown] of [
    [5, 1],
    [6, 2],
  ]) {
    // At 5 the pointer has not moved since, so the message slid under it, and message 1, which has
    // the focus, keeps its tools. At 6 the pointer itself has moved, and message 2 gets them.
    fireEvent.pointerEnter(row(2), { clientX });
    act(() => vi.advanceTimersByTime(100));
    expect(bars()).toEqual([shown]);
  }
});

test('one message at a time offers its tools, soon after the pointer is there', () => {
  vi.useFakeTimers();
  const onReact = vi.fn();
  showTwo(onReact);
  fireEvent.pointerEnter(row(1));
  // Nothing is offered yet: a pointer that just passes over a message must not make its tools
  // flash up.
  expect(bars()).toEqual([]);
  act(() => vi.advanceTimersByTime(100));
  expect(bars()).toEqual([1]);
  fireEvent.pointerEnter(row(2));
  act(() => vi.advanceTimersByTime(100));
  expect(bars()).toEqual([2]);
  fireEvent.click(screen.getByLabelText('React with 👍'));
  expect(onReact).toHaveBeenCalledWith('👍', undefined);
  // The detail of a click is its number in a quick series. The second click of a double click must
  // not close the menu that the first has opened.
  const pressMenu = (detail: number) => fireEvent.click(screen.getByLabelText('More actions'), { detail });
  for (const detail of [1, 2]) pressMenu(detail);
  screen.getByRole('menu');
  pressMenu(1);
  // This menu belongs to message 1. When the pointer goes on to message 2 the tools follow it, but
  // the open menu stays.
  fireEvent.contextMenu(row(1));
  fireEvent.pointerEnter(row(2));
  act(() => vi.advanceTimersByTime(100));
  expect([bars(), screen.queryByRole('menu')]).toEqual([[2], expect.anything()]);
});

// Each case has a name, the props that differ, and the labels in their order. A handler alone does
// not bring an entry: another person's words have no Edit though onEdit is given, and what is
// already pinned offers Unpin although onPin is there too.
test.each([
  ['own words', { onEdit: vi.fn(), onDelete: vi.fn() }, 'Copy, Add reaction, Edit, Delete'],
  [
    'what was passed on, of which an edit would change nothing that is shown',
    { isForwarded: true, forwardedFrom: { originalMessage: 'The weir is dry' }, onEdit: vi.fn() },
    'Copy, Add reaction',
  ],
  ['another’s words', { isOwnMessage: false, onEdit: vi.fn() }, 'Copy, Add reaction'],
  ['a link', { message: 'https://a.test' }, 'Copy, Copy link, Add reaction'],
  [
    'a picture',
    { message: '', attachments: [{ type: 'image', file_url: 'blob:1' }] },
    'Copy Image, Add reaction, Download',
  ],
  [
    'a voice note',
    { message: '0:42', voiceNote: { audioUrl: 'blob:1' } },
    'Add reaction, View transcript, Download',
  ],
  [
    'what is pinned, in a thread or not',
    { isPinnedByMe: true, onPin: vi.fn(), onUnpin: vi.fn(), onForward: vi.fn() },
    'Copy, Add reaction, Unpin, Forward',
  ],
])('the menu of %s', (_, more, labels) => {
  // Each case can be reacted to, which is why "Add reaction" is in all the lists.
  show({ onReact: vi.fn(), ...more } as Partial<MessageItemProps>);
  openMenu();
  expect(
    screen
      .getAllByRole('menuitem')
      .map(({ textContent }) => textContent)
      .join(', '),
  ).toBe(labels);
});

test('a message that the server does not have can only be copied and deleted', () => {
  const action = vi.fn();
  const all = { onEdit: action, onReact: action, onPin: action, onForward: action, onReplyInThread: action };
  // All handlers are given, so it is the temporary id that takes the other entries away.
  show({ id: 'temp-1', onDelete: action, ...all });
  fireEvent.contextMenu(screen.getByRole('article'));
  expect(screen.getAllByRole('menuitem').map(({ textContent }) => textContent)).toEqual(['Copy', 'Delete']);
});

test('a message is copied for a mail as it looks, with its names and numbers', async () => {
  const write = vi.spyOn(navigator.clipboard, 'write').mockResolvedValue();
  const message = '17. May: *@5*\n18. \\\\may\\_new\\<\n2. June: 2\u2060*3\u2060*4 <b>';
  show({ message, groupMembers: [{ id: 5, name: 'Owen Treharne' }] });
  openMenu();
  choose('Copy');
  const [item] = write.mock.calls[0]?.[0] ?? [];
  const copied = async (type: string) => (await item?.getType(type))?.text();
  expect(await copied('text/plain')).toBe(
    '17. May: *@Owen Treharne*\n18. \\\\may\\_new\\<\n2. June: 2*3*4 <b>',
  );
  // The item 18 follows 17 and needs no number of its own; 2 breaks the count, so it carries its
  // value. Line breaks between the tags do not matter and are dropped before the comparison.
  expect((await copied('text/html'))?.replaceAll('\n', '')).toContain(
    '<ol start="17"><li>May: <em>@Owen Treharne</em></li><li>\\\\may\\_new\\&lt;</li><li value="2">June: 2*3*4 &lt;b&gt;</li></ol>',
  );
});

// The message's own text may repeat either the caption or the original. In both cases the copy has
// each of the two once, the caption first.
test.each(['Please at 10', 'Two vans for the depot'])(
  'what was written with a forwarded message is copied as well, where its text is "%s"',
  (message) => {
    const write = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
    const forwardedFrom = { originalMessage: 'Two vans for the depot' } as ForwardedFrom;
    show({ message, isForwarded: true, forwardedCaption: 'Please at 10', forwardedFrom });
    openMenu();
    choose('Copy');
    expect(write).toHaveBeenCalledWith('Please at 10\nTwo vans for the depot');
  },
);

test('what was written stays in the editor when the server refuses it', async () => {
  show({ onEdit: async () => false });
  openMenu();
  choose('Edit');
  const editor = screen.getByLabelText('Edit message');
  fireEvent.change(editor, { target: { value: 'The weir is full' } });
  // An answer of false counts as a failure just as an error does: the editor stays open with its
  // draft. The async act lets that answer arrive before the check.
  await act(async () => fireEvent.keyDown(editor, { key: 'Enter' }));
  expect(screen.getByLabelText<HTMLTextAreaElement>('Edit message').value).toBe('The weir is full');
});

test('who is mentioned in an edit leaves a colleague of the same name mentioned', async () => {
  const onEdit = vi.fn();
  // Two people now have the same name, with the ids 12 and 13.
  show({ onEdit, groupMembers: [OWEN, HANA, { ...HANA, id: 13 }] });
  openMenu();
  choose('Edit');
  const editor = screen.getByLabelText<HTMLTextAreaElement>('Edit message');
  fireEvent.change(editor, { target: { value: `${editor.value}, @han` } });
  // The arrow goes to the second Hana, the first Enter picks her, and the second saves. Each key
  // needs the page that the one before has drawn. The space at the end of the saved text comes
  // from the pick.
  for (const key of ['ArrowDown', 'Enter', 'Enter'])
    await act(async () => fireEvent.keyDown(editor, { key }));
  expect(onEdit.mock.calls).toEqual([['The weir is dry, @12, @13 ']]);
});

test('an edit that was left with its chat goes on after a moment, and later from the message, unless it was given up', async () => {
  const editor = () => screen.getByLabelText<HTMLTextAreaElement>('Edit message');
  const edit = () => {
    openMenu();
    choose('Edit');
    return editor();
  };
  const comeBack = ({ unmount }: ReturnType<typeof show>) => {
    unmount();
    return show({ message: 'Dry', onEdit: vi.fn() });
  };
  const left = show({ message: 'Dry', onEdit: vi.fn() });
  edit().focus();
  fireEvent.change(editor(), { target: { value: 'Half a sen' } });
  // Back within a moment, the editor is open by itself and has the focus.
  const again = comeBack(left);
  expect([editor().value, document.activeElement]).toEqual(['Half a sen', editor()]);
  // Ten minutes later the message just offers the edit. Only the date is faked, so that timers and
  // promises go on as usual.
  vi.useFakeTimers({ now: Date.now() + 600_000, toFake: ['Date'] });
  comeBack(again);
  fireEvent.click(screen.getByText('of your edit'));
  expect(editor().value).toBe('Half a sen');
  // Meant for a menu, it takes nothing away.
  for (const answer of ['Cancel', 'Discard']) {
    fireEvent.keyDown(editor(), { key: 'Escape' });
    expect(editor().value).toBe('Half a sen');
    const question = within(screen.getByRole('alertdialog'));
    await act(async () => fireEvent.click(question.getByText(answer)));
  }
  expect(screen.queryByText('of your edit')).toBeNull();
  expect(edit().value).toBe('Dry');
});

test('an edit goes on after the end of a page that could tell nothing', () => {
  // Stored directly, with no editor that could do anything on unmounting. Its "of" equals the
  // message, so the edit does not count as overtaken.
  keepEdit(editKey(1), { of: 'Dry', text: 'Half a sen', ids: [] });
  show({ message: 'Dry', onEdit: vi.fn() });
  screen.getByDisplayValue('Half a sen');
});

test('a list of chats can tell in which of them an edit waits', () => {
  const { unmount } = show({ chat: 'g:7', onEdit: vi.fn() });
  openMenu();
  choose('Edit');
  fireEvent.change(screen.getByLabelText('Edit message'), { target: { value: 'Half a sen' } });
  unmount();
  // The second chat shows that the answer depends on the chat and not on there being some edit.
  const waits = (chat: string) => renderHook(() => useHasEditIn(chat)).result.current;
  expect(['g:7', 'g:8'].filter(waits)).toEqual(['g:7']);
});

test('Escape gives an edit up where it is written, and from nowhere else', () => {
  show({ onEdit: vi.fn() });
  render(
    <>
      <input aria-label="Message" />
      <button type="button">Files</button>
    </>,
  );
  openMenu();
  choose('Edit');
  const editor = screen.getByLabelText('Edit message');
  // The check at the start of each round sees what the key before has done: Escape in the other
  // field and on the button left the editor open. Nothing was changed in it, so the last Escape
  // closes it without a question.
  for (const field of [screen.getByLabelText('Message'), screen.getByText('Files'), editor]) {
    expect(editor.isConnected).toBe(true);
    field.focus();
    fireEvent.keyDown(field, { key: 'Escape' });
  }
  expect(editor.isConnected).toBe(false);
});

test('the shortcuts of the window act also while a message is edited', () => {
  const press = vi.fn();
  // Stands for a shortcut of the window. It hears the key only if the editor lets it bubble up.
  window.addEventListener('keydown', press, { once: true });
  show({ onEdit: vi.fn() });
  openMenu();
  choose('Edit');
  fireEvent.keyDown(screen.getByRole('textbox', { name: 'Edit message' }), { key: 'f', ctrlKey: true });
  expect(press).toHaveBeenCalledOnce();
});

test('of a message that another device has changed meanwhile one sees both texts, and chooses', async () => {
  const onEdit = vi.fn();
  const edit = () => {
    openMenu();
    choose('Edit');
    fireEvent.change(screen.getByLabelText('Edit message'), { target: { value: 'The weir is full' } });
  };
  const { rerender } = show({ onEdit });
  edit();
  rerender(<MessageItem {...props} onEdit={onEdit} message="The weir is half full" />);
  // The message is now neither what the edit began from nor what was typed, so Enter does not
  // save. "Keep mine" does, in spite of the difference.
  await act(async () => fireEvent.keyDown(screen.getByLabelText('Edit message'), { key: 'Enter' }));
  expect(onEdit).not.toHaveBeenCalled();
  expect(screen.getByText('The weir is half full')).toBeTruthy();
  await act(async () => fireEvent.click(screen.getByText('Keep mine')));
  expect(onEdit.mock.calls).toEqual([['The weir is full']]);

  // This edit begins from the half full weir, so the next change overtakes it in turn. Taking the
  // other text closes the editor and saves nothing.
  edit();
  rerender(<MessageItem {...props} onEdit={onEdit} message="The weir is dry again" />);
  fireEvent.click(screen.getByText('Take the other'));
  expect(screen.queryByLabelText('Edit message')).toBeNull();
  expect(onEdit).toHaveBeenCalledTimes(1);
});

test('another reaction takes the place of the first at once; a refused one goes away again', async () => {
  const removed = pending();
  const added = pending();
  const onReact = vi.fn(() => added.promise);
  const reactions = [
    { emoji: '👍', count: 2, users: [OWEN, HANA], reacted_by_me: true },
    { emoji: '🎉', count: 1, users: [HANA], reacted_by_me: false },
  ] as MessageItemProps['reactions'];
  show({ reactions, onReact, onRemoveReaction: () => removed.promise });
  expect(chips()).toEqual(['2']);
  fireEvent.click(screen.getByAltText('🎉'));
  // Until the removal is done no chip is pressed, and the new reaction is not sent: the two
  // requests go one after the other.
  expect(chips()).toEqual([]);
  expect(onReact).not.toHaveBeenCalled();
  await removed.settle('keep');
  // This 2 is the other chip: 🎉 had one reaction and has gained the user's own.
  expect(chips()).toEqual(['2']);
  expect(onReact).toHaveBeenCalledWith('🎉', undefined);
  await added.settle('fail');
  // Both chips can show a 2, so the picture has to tell which one is pressed.
  expect(screen.getAllByRole('button', { pressed: true })[0]?.querySelector('img')?.alt).toBe('👍');
});

test('an edit writes names, stores ids, and stays open when it fails', async () => {
  const user = userEvent.setup();
  const onEdit = vi.fn().mockRejectedValueOnce(new Error('refused')).mockResolvedValue(undefined);
  show({ onEdit });
  openMenu();
  choose('Edit');
  const field = screen.getByLabelText<HTMLTextAreaElement>('Edit message');
  expect(field.value).toBe('The weir is dry, @Hana Sakamoto');
  await user.type(field, ' and @ow');
  expect(screen.getAllByRole('option').map(({ textContent }) => textContent)).toEqual(['Owen Treharne']);
  await user.keyboard('{Enter}!{Enter}');
  expect(onEdit).toHaveBeenCalledWith('The weir is dry, @12 and @5 !');
  // The very same element is still there, so the text can be saved again by one more Enter.
  expect(screen.getByLabelText('Edit message')).toBe(field);
  await user.keyboard('{Enter}');
  expect(screen.queryByLabelText('Edit message')).toBeNull();
});

test('anyone who mentions somebody in the middle of an edit writes on there at once', async () => {
  const user = userEvent.setup({ delay: null });
  show({ onEdit: vi.fn() });
  openMenu();
  choose('Edit');
  const field = screen.getByLabelText<HTMLTextAreaElement>('Edit message');
  await user.type(field, '@ow{Enter}look: ', { initialSelectionStart: 0, initialSelectionEnd: 0 });
  expect(field.value).toBe('@Owen Treharne look: The weir is dry, @Hana Sakamoto');
});

test('whoever composes words, as in Japanese, is led to the next message while an edit is saved', () => {
  const next = { value: '', focus: vi.fn() };
  renderHook(() => useWriteOn({ current: next }));
  // This promise is never settled, so the editor stays in the middle of saving.
  show({ onEdit: () => pending().promise });
  openMenu();
  choose('Edit');
  const field = screen.getByLabelText('Edit message');
  // A finished composition is what tells that this person composes words. Without one, the focus
  // is not moved to the next field.
  fireEvent.compositionStart(field);
  fireEvent.compositionEnd(field);
  fireEvent.keyDown(field, { key: 'Enter' });
  expect(next.focus).toHaveBeenCalledOnce();
});

test('a message says that it is being deleted until it is, or until that has failed', async () => {
  const deleted = pending();
  show({ onDelete: () => deleted.promise });
  openMenu();
  choose('Delete');
  expect(screen.getByText('Deleting message...')).toBeTruthy();
  expect(screen.queryByText(/The weir/)).toBeNull();
  // A failed deletion brings the text back, which was hidden while it went on.
  await deleted.settle('fail');
  expect(screen.getByText(/The weir/)).toBeTruthy();
});

test('the menu does not wait for the server: whoever has pinned a message writes on', () => {
  // The menu waits for a promise that an entry answers with, so Pin must not hand this one on: it
  // would never close.
  show({ onPin: () => pending().promise });
  openMenu();
  choose('Pin');
  expect(screen.queryByRole('menu')).toBeNull();
});

test('the menu closes for whoever goes on in the text that they were writing', () => {
  render(<textarea aria-label="Reply" />);
  show();
  openMenu();
  // The menu must have the focus first: it closes on losing it to a field in which one types.
  act(() => screen.getByRole('menu').focus());
  act(() => screen.getByLabelText('Reply').focus());
  expect(screen.queryByRole('menu')).toBeNull();
});

test('a message that was not sent can be sent again; one that was deleted offers nothing', () => {
  const onResend = vi.fn();
  const { rerender } = show({ status: 'error', onResend });
  fireEvent.click(screen.getByText('Retry'));
  expect(onResend).toHaveBeenCalledTimes(1);
  rerender(<MessageItem {...props} is_deleted thread_count={3} />);
  openMenu();
  // This is all the text of the row: the count of three replies is gone as well.
  expect(row().textContent).toBe('Owen Treharne9:30 AMThis message was deleted');
});

test('the arrow keys lead from message to message', () => {
  render(
    <MessageRegion>
      <MessageItem {...props} />
      <MessageItem {...props} id={2} />
    </MessageRegion>,
  );
  row(1).focus();
  fireEvent.keyDown(row(1), { key: 'ArrowDown' });
  expect(document.activeElement).toBe(row(2));
  fireEvent.keyDown(row(2), { key: 'ArrowDown' });
  // At the last message the focus stays where it is and does not go round to the first.
  expect(document.activeElement).toBe(row(2));
});
