/*
 * Drives the dialogs as an employee would, by keys and clicks, against answers that `serve` gives
 * in place of the server. Much of it is about what outlasts a dialog: drafts, and requests whose
 * answer got lost. For these a test unmounts the dialog and renders it again, which leaves the
 * kept form as the link between the two. What `serve` returns collects the requests, so the tests
 * can check what was sent and how often.
 */
import { render, renderHook, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { INES, Refused, serve, signedIn } from '../../../core/session/fixtures';
import { createSession } from '../../../core/session/session';
import { asText } from '../../../core/text/plain-signs';
import { forgetTyped } from '../../../core/window/typed-ahead';
import { dmConversationOf, type GroupRow, groupConversationOf } from '../../data/records/conversation';
import type { ChatMessage } from '../../data/records/message';
import { applyChange } from '../../data/store';
import { AddPeopleModal } from './AddPeopleModal';
import { CreateChannelModal } from './CreateChannelModal';
import { DeleteChannelModal } from './DeleteChannelModal';
import { EditChannelModal } from './EditChannelModal';
import { ForwardMessageDialog } from './ForwardMessageDialog';
import { askWhereToForward, forwardChoices } from './forwarding';
import { useOpenDialog } from './open-dialog';

afterEach(() => {
  // What one test has kept would otherwise fill the dialogs of the next.
  localStorage.clear();
  // What a dialog has sent may still keep the first key of the next test.
  forgetTyped();
});

const OWEN = { id: 101, name: 'Owen Treharne', image: '' };
const HANA = { id: 102, name: 'Hana Sakamoto', image: '' };

/**
 * The dialogs show the text under `errors`, not the `message`, as the tests below expect of the
 * alert.
 */
const invalid = { message: 'Invalid', errors: { name: ['There is a channel of this name.'] } };

const button = (name: string) => screen.getByRole('button', { name });

it('creates a channel with the people picked, and keeps everything when the server refuses', async () => {
  const onClose = vi.fn();
  // Refuses the first request only; the second gets its answer further down.
  const answer = vi.fn().mockReturnValueOnce(new Refused(422, invalid));
  const sent = serve({ '/chat/contacts': { data: { groups: [] } }, '/chat/create-group': answer });
  render(<CreateChannelModal people={[OWEN, HANA]} onClose={onClose} />);
  // The spaces around the name are there to be trimmed: the requests below carry "weir". Enter
  // leads on to the members.
  await userEvent.keyboard(' weir {Enter}');
  // The first Enter picks Hana and empties the search. The second then picks Owen, who is first
  // among those left, and the next step removes him again.
  await userEvent.keyboard('han{Enter}{Enter}');
  await userEvent.click(button('Remove Owen Treharne'));
  await userEvent.click(button('Confirm Now'));
  expect((await screen.findByRole('alert')).textContent).toBe('There is a channel of this name.');
  expect(onClose).not.toHaveBeenCalled();

  // Replaced by the `resolve` of the promise below, so that the test itself decides when the
  // server answers.
  let agree = (_: unknown) => {};
  answer.mockReturnValueOnce(
    new Promise((resolve) => {
      agree = resolve;
    }),
  );
  await userEvent.click(button('Confirm Now'));
  // The creation is still under way here, so Escape must not close the dialog.
  await userEvent.keyboard('{Escape}');
  expect(onClose).not.toHaveBeenCalled();
  agree({ data: { group: { id: 502, name: 'weir' } } });
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  const created = sent.filter(({ path }) => path === '/chat/create-group');
  // Both requests carry the same fields: the refusal has cost neither the name nor the one person
  // left, 102. The array of two also fixes the number of requests.
  expect(created.map(({ body }) => body)).toMatchObject(Array(2).fill({ name: 'weir', newMemberIds: [102] }));
});

// The columns are the title, what is added to the name after the failure, whether the server made
// the channel before the answer got lost, and the paths of the changes expected from the second
// dialog.
it.each([
  ['begins anew where the channel has turned up', '', true, []],
  ['goes on with the same channel where more was written', ' 2', true, ['/chat/group/502']],
  ['still has what never reached the server', '', false, ['/chat/create-group']],
])('after a lost answer and a reload the dialog %s', async (_, added, isMade, changes) => {
  vi.spyOn(console, 'error').mockReturnValue();
  createSession().setAuth(signedIn(1));
  const groups: GroupRow[] = [];
  // Puts the groups the server has by now into the store, from which the dialog can learn that its
  // channel exists.
  const listed = () => applyChange((state) => ({ ...state, groups: groups.map(groupConversationOf) }));
  listed();
  // Fails after the channel may already have been made, as when the connection breaks on the way
  // back.
  const create = vi.fn(() => {
    if (isMade) groups.push({ id: 502, name: 'weir', created_by: INES.id });
    throw new TypeError('Failed to fetch');
  });
  const sent = serve({ '/chat/contacts': () => ({ data: { groups } }), '/chat/create-group': create });
  const onClose = vi.fn();
  const open = () => render(<CreateChannelModal people={[OWEN]} onClose={onClose} />);
  const { unmount } = open();
  await userEvent.keyboard('weir{Enter}');
  await userEvent.click(button('Confirm Now'));
  await screen.findByRole('alert');
  // The field opens with the caret wherever it may be, so End comes first, and "weir" becomes
  // "weir 2".
  if (added) await userEvent.click(button('Edit name'));
  if (added) await userEvent.keyboard(`{End}${added}{Enter}`);
  unmount();
  // After the reload the list shows the channel, if it was made.
  listed();
  // Drops the requests of the first dialog, so that the check at the end sees those of the second
  // alone.
  sent.length = 0;
  create.mockReturnValue({ data: { group: { id: 502, name: 'weir' } } } as never);

  open();
  const name = screen.getByPlaceholderText<HTMLInputElement>('Enter Channel Name').value;
  // Where nothing is left to change, the form was done and the name is empty. Otherwise it reads
  // "weir 2" or "weir".
  expect(name).toBe(changes.length > 0 ? `weir${added}` : '');
  if (!name) return;
  await userEvent.keyboard('{Enter}');
  await userEvent.click(button('Confirm Now'));
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  // Requests that merely read are left out. In the second row the channel 502 is changed rather
  // than another one created; in the third the creation is sent again.
  expect(sent.filter(({ method }) => method !== 'GET').map(({ path }) => path)).toEqual(changes);
});

it('adds people by the keys that choose them everywhere', async () => {
  const onAddMember = vi.fn().mockResolvedValue(undefined);
  render(<AddPeopleModal people={[OWEN, HANA]} onAddMember={onAddMember} onClose={() => {}} />);
  await userEvent.keyboard('sak{Enter}owe{Enter}');
  // The order shows that the search was empty again after Hana: otherwise "owe" would have been
  // added to "sak" and found nobody.
  expect(onAddMember.mock.calls).toEqual([[HANA], [OWEN]]);
});

it('a double click on a name picks nobody else, and the keys go on below who was picked', async () => {
  const people = [OWEN, HANA, { id: 103, name: 'Leila Farrokh', image: '' }];
  render(<CreateChannelModal people={people} onClose={() => {}} />);
  await userEvent.keyboard('weir{Enter}');
  // The first click takes Owen off the list and Hana moves up under the pointer, so the second
  // click falls on her row and must not pick her.
  await userEvent.dblClick(screen.getByRole('option', { name: 'Owen Treharne' }));
  expect(screen.getByText('Selected (1)')).toBeTruthy();
  // The cursor goes on from the place Owen has left, where Hana is now. One step down is Leila,
  // whom Enter picks, so that Hana alone remains.
  await userEvent.keyboard('{ArrowDown}{Enter}');
  expect(screen.getAllByRole('option').map(({ textContent }) => textContent)).toEqual(['Hana Sakamoto']);
});

// Case and spaces count. In the first two rows Enter in the field must not delete anything.
it.each([
  ['delete', false],
  ['DELETE ', false],
  ['DELETE', true],
])('after "%s" a channel can be deleted: %s', async (typed, can) => {
  const onConfirm = vi.fn().mockResolvedValue(undefined);
  render(<DeleteChannelModal groupName="weir" onConfirm={onConfirm} onClose={() => {}} />);
  await userEvent.keyboard(`${typed}{Enter}`);
  expect(onConfirm).toHaveBeenCalledTimes(can ? 1 : 0);
});

it('forwards to every chat that was ticked, also to one that the search hides by now', async () => {
  const colleagues = [1, 2].map((id) => dmConversationOf({ id, name: `Colleague ${id}` }));
  // The second channel allows no writing and the third has been left, so neither is among the
  // choices. The first shares its id with a colleague.
  const channels = [
    { id: 1, name: 'weir' },
    { id: 2, name: 'read only', can_send_message: false },
    { id: 3, name: 'left', membership_status: 'left' },
  ].map(groupConversationOf);
  const choices = forwardChoices(colleagues, channels);
  expect(choices.map(({ name }) => name)).toEqual(['Colleague 1', 'Colleague 2', 'weir']);

  // Refuses once and accepts from then on, so the same dialog has to send twice.
  const answer = vi.fn().mockReturnValueOnce(new Refused(422, invalid)).mockReturnValue({ data: {} });
  const sent = serve({ '/chat/messages/forward': answer });
  const onClose = vi.fn();
  render(
    <ForwardMessageDialog
      messageId={7}
      messagePreview="The post is straight."
      choices={choices}
      onClose={onClose}
    />,
  );
  await userEvent.click(screen.getByRole('option', { name: 'weir' }));
  // Finds "Colleague 1" by a part within the word and ticks it. This search hides "weir", which
  // was ticked before and has to stay so.
  await userEvent.type(screen.getByPlaceholderText('Search chats...'), 'league 1{Enter}');
  // From the search the next key leads to the message.
  await userEvent.keyboard('{Tab}  {Enter}');
  expect((await screen.findByRole('alert')).textContent).toBe('There is a channel of this name.');
  // Shift with Enter makes the line break within the caption; the plain Enter at the end sends it.
  await userEvent.type(
    screen.getByPlaceholderText('Add a message (optional)'),
    'Dates?{Shift>}{Enter}{/Shift}Prices?{Enter}',
  );
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  const targets = [{ group_id: 1 }, { receiver_id: 1 }];
  // The targets come in the order of ticking, the channel first, although the list shows
  // colleagues first. The spaces typed before the refusal are trimmed off the caption.
  expect(sent.at(-1)?.body).toEqual({ message_id: 7, targets, caption: 'Dates?\nPrices?' });
});

// The numbers are the minutes by which the server dates the copy ahead, and how many requests to
// forward are expected in all.
it.each([
  ['has arrived after all', 0, 1],
  ['has arrived at a server whose clock is 10 minutes ahead', 10, 1],
  ['never arrived', Number.POSITIVE_INFINITY, 2],
])('a message that %s is forwarded once, also over a reload', async (_, minutesAhead, times) => {
  vi.spyOn(console, 'error').mockReturnValue();
  createSession().setAuth(signedIn(1));
  // The message as it would stand in the chat after forwarding; `forwarded_from` names the message
  // 7 that the dialog sends on.
  const copy = { id: 9, sender_id: INES.id, receiver_id: 1, message: '', forwarded_from: { message_id: 7 } };
  const answer = vi.fn().mockReturnValue({ data: {} });
  // Loses the answer to the first request; later ones succeed.
  answer.mockImplementationOnce(() => {
    throw new TypeError('Failed to fetch');
  });
  // Ten minutes ahead are 600,000 ms. With infinity the sum is infinite too, so no search reaches
  // it and the copy is never found.
  const arrivedAt = Date.now() + minutesAhead * 60_000;
  const sent = serve({
    '/chat/messages/forward': answer,
    '/chat/search-messages': () => {
      // The latest request is this very search. Its path is relative, and `URL` needs some base to
      // read the parameters from it.
      const end = new URL(sent.at(-1)?.path ?? '', 'http://x').searchParams.get('end_date');
      // The added Z has the date read as UTC. The copy is found only if the search reaches up to
      // its time, so for the second row it has to look at least ten minutes beyond the present.
      return { data: { messages: Date.parse(`${end}Z`) >= arrivedAt ? [copy] : [] } };
    },
  });
  const choices = forwardChoices([dmConversationOf({ id: 1, name: 'Colleague' })], []);
  const onClose = vi.fn();
  const open = () =>
    render(<ForwardMessageDialog messageId={7} messagePreview="" choices={choices} onClose={onClose} />);
  const { unmount } = open();
  await userEvent.click(screen.getByRole('option', { name: 'Colleague' }));
  await userEvent.click(button('Forward'));
  await screen.findByRole('alert');
  unmount();
  open();
  // No chat is ticked anew: the record of the sending has kept the tick, without which the button
  // would be disabled.
  await userEvent.click(button('Forward'));
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  // One request means that the second press found the copy and sent nothing more; two mean that it
  // had to forward again.
  expect(answer).toHaveBeenCalledTimes(times);
});

/**
 * Holds the props of both dialogs below, each of which uses those it knows.
 */
const anything = { onConfirm: vi.fn(), onClose: vi.fn(), people: [OWEN], choices: [] };

it.each([
  ['Enter Channel Name', () => <CreateChannelModal {...anything} />],
  [
    'Add a message (optional)',
    () => <ForwardMessageDialog messageId={8} messagePreview="The post is straight." {...anything} />,
  ],
])('what was written as "%s" is there again after a press beside the dialog', async (field, dialog) => {
  const { unmount } = render(dialog());
  await userEvent.type(screen.getByPlaceholderText(field), 'weir, 2 * 3');
  // Nothing was sent or cancelled, so the text has to come back from the kept form.
  unmount();
  render(dialog());
  expect(screen.getByPlaceholderText<HTMLInputElement>(field).value).toBe('weir, 2 * 3');
});

it('a half-written name is written on in the next dialog, and given up by "Cancel"', async () => {
  const open = () =>
    render(<EditChannelModal groupId={501} currentName="weir" onConfirm={vi.fn()} onClose={() => {}} />);
  const name = () => screen.getByPlaceholderText<HTMLInputElement>('Enter channel name...').value;
  const { unmount } = open();
  // The untouched name is selected on focus, so "gauges" replaces "weir" instead of being added to
  // it.
  await userEvent.keyboard('gauges');
  unmount();
  const next = open();
  // Now the name counts as changed and is not selected, so the typing goes on at its end.
  await userEvent.keyboard(' 4');
  expect(name()).toBe('gauges 4');
  await userEvent.click(button('Cancel'));
  next.unmount();
  open();
  // "Cancel" has forgotten the draft, and the form begins with the current name again.
  expect(name()).toBe('weir');
});

it('shows in the dialog the message as it is read, also with whom an edit has added to it', () => {
  const message = `**Ask** @102 for ${asText('*')}args`;
  // The asterisks from `asText` are to be read as such, unlike the pair around "Ask". The id comes
  // as text here and is a number in the dialog.
  askWhereToForward({ id: '7', message: `${message}${asText('*')}` } as ChatMessage, [OWEN, HANA]);
  const { result } = renderHook(useOpenDialog);
  // The marks of the bold word are gone, 102 has become the name of Hana, and the asterisks around
  // "args" are still there.
  expect(result.current).toEqual({ kind: 'forward', messageId: 7, preview: 'Ask @Hana Sakamoto for *args*' });
});
