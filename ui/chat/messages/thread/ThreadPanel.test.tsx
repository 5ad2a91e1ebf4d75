/*
 * Renders ThreadPanel from one shared set of props and checks what is shown and which callbacks
 * run. Each test overrides only the props it is about. Where a test renders again, it does so into
 * the same tree, so that what the panel remembers from the earlier render is tested too. Sizes are
 * mocked before each test, and the mocks and the shared network state are put back after it.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { networkManager } from '../../../core/network';
import { transformMessage, transformThreadMessage } from '../../data/records';
import { ThreadPanel, type ThreadPanelProps } from './ThreadPanel';

const OWEN = 103;
const INES = 101;

/**
 * The id is also the last digit of the seconds, so ids from 1 to 9 give valid times in rising
 * order. Whatever is given comes last and replaces the defaults.
 */
const reply = (id: number, sender_id: number, given: object = {}) =>
  transformThreadMessage({
    id,
    sender_id,
    message: `Reply ${id}`,
    created_at: `2026-03-12 10:00:0${id}`,
    sender: { name: sender_id === INES ? 'Ines' : 'Owen' },
    ...given,
  });

/**
 * Replies 2 and 3 have the same sender, a second apart, and the third is only a file, so three
 * replies make two rows. The reply_count of 3 matches them, which lets the panel place the new
 * replies at the first render.
 */
const props: ThreadPanelProps = {
  originalMessage: transformMessage({
    id: 9,
    sender_id: OWEN,
    message: 'The bracket fits',
    sender: { name: 'Owen' },
  }),
  threadMessages: [
    reply(1, INES),
    reply(2, OWEN),
    reply(3, OWEN, { message: '', attachments: [{ file_url: 'a.pdf' }] }),
  ],
  threadInfo: { id: 5, parent_message_id: 9, reply_count: 3 },
  initialUnreadCount: 2,
  currentUserId: OWEN,
  groupId: 1,
  onClose: () => {},
};

// There is no layout here: a row has a height, and the list room for some.
beforeEach(() => {
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(50);
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(300);
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(900);
});
afterEach(() => {
  // This state outlives a test; without the reset, the tests after the one without a network would
  // run offline as well.
  networkManager.state.setState(true);
  vi.restoreAllMocks();
});

test('above the answers to a forwarded message stands what was written with it as well', () => {
  const originalMessage = transformMessage({
    id: 9,
    sender_id: OWEN,
    message: 'Two vans',
    is_forwarded: true,
    caption: 'Please at 10',
    forwarded_from: { message_id: 8, original_message: 'Two vans' },
  });
  render(<ThreadPanel {...props} originalMessage={originalMessage} />);
  expect(screen.getByText(/Two vans/).textContent).toBe('Please at 10\nTwo vans');
});

test('what was deleted as one row is deleted whole', async () => {
  const onDeleteReply = vi.fn();
  render(<ThreadPanel {...props} onDeleteReply={onDeleteReply} />);
  const rows = screen.getAllByRole('article');
  expect(rows).toHaveLength(2);
  fireEvent.contextMenu(rows[1] as HTMLElement);
  // Awaiting act lets the promises that the click starts settle before the calls are counted.
  await act(async () => void fireEvent.click(screen.getByRole('menuitem', { name: 'Delete' })));
  expect(onDeleteReply.mock.calls).toEqual([['2'], ['3']]);
});

test('the new replies begin where the reader was, also when they have read them', () => {
  // Ines reads here, so the two unread replies are Owen's 2 and 3, and the line belongs above
  // Reply 2.
  const { rerender } = render(<ThreadPanel {...props} currentUserId={INES} />);
  const follows = () => screen.getByText('New Messages').parentElement?.textContent;
  expect(follows()).toContain('Reply 2');
  const threadMessages = [...props.threadMessages, reply(4, OWEN)];
  rerender(
    <ThreadPanel {...props} currentUserId={INES} threadMessages={threadMessages} initialUnreadCount={0} />,
  );
  // The count is now 0 and a fourth reply is there, but the place found for this thread is kept.
  expect(follows()).toContain('Reply 2');
});

test('Page Up beside a reply that is being written turns the replies, and leaves the caret where it is', () => {
  const scrolled = vi.spyOn(HTMLElement.prototype, 'scrollBy').mockReturnValue();
  render(<ThreadPanel {...props} />);
  const goesOn = (key: string, more = {}) => fireEvent.keyDown(screen.getByRole('textbox'), { key, ...more });
  // fireEvent returns false when the default action was prevented: the panel took the first two
  // keys and left the one with Shift to the field.
  expect([goesOn('PageUp'), goesOn('PageDown'), goesOn('PageUp', { shiftKey: true })]).toEqual([
    false,
    false,
    true,
  ]);
  // A page is nine tenths of the mocked height: 900 gives 810, negative for Page Up. The key with
  // Shift adds no call.
  expect(scrolled.mock.calls).toEqual([[{ top: -810 }], [{ top: 810 }]]);
  // The caret goes through a text that is taller than its field.
  vi.spyOn(HTMLElement.prototype, 'scrollHeight', 'get').mockReturnValue(1000);
  // The text of 1000 is now taller than the 900 of the field, so the key keeps its default action.
  expect(goesOn('PageUp')).toBe(true);
});

test('without a network a reply can be written all the same: it waits', () => {
  networkManager.state.setState(false);
  render(<ThreadPanel {...props} threadMessages={[]} />);
  screen.getByText('No replies yet. Be the first to reply!');
  expect(screen.getByRole('textbox').getAttribute('contenteditable')).toBe('true');
});

test('replies that could not be loaded are not taken for none', () => {
  const refetch = vi.fn();
  render(<ThreadPanel {...props} threadMessages={[]} error="Failed to load thread" refetch={refetch} />);
  expect(screen.queryByText(/No replies yet/)).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: 'Retry' }));
  expect(refetch).toHaveBeenCalledOnce();
});

test('what others reply is said once, the first reply included, and nothing that was there before', () => {
  const { rerender } = render(<ThreadPanel {...props} threadMessages={[]} loading />);
  const said = () => screen.getByRole('log', { name: 'New messages' }).textContent;
  const show = (...threadMessages: ThreadPanelProps['threadMessages']) =>
    rerender(<ThreadPanel {...props} threadMessages={threadMessages} />);
  // Loading ends with an empty thread, so the replies shown next count as arrivals.
  show();
  expect(said()).toBe('');
  show(reply(1, INES), reply(2, OWEN));
  // Owen is the current user, so his own Reply 2 is not said.
  expect(said()).toBe('Ines: Reply 1');
  // Another message id mounts the announcer afresh, and the three replies it starts with are not
  // said.
  rerender(<ThreadPanel {...props} originalMessage={{ ...props.originalMessage, id: '10' }} />);
  expect(said()).toBe('');
});
