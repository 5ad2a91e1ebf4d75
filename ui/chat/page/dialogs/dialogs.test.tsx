import { render, renderHook, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { RequestError } from '../../../core/request';
import { dmConversationOf, groupConversationOf } from '../../data/records/conversation';
import type { ChatMessage } from '../../data/records/message';
import { AddPeopleModal } from './AddPeopleModal';
import { CreateChannelModal } from './CreateChannelModal';
import { DeleteChannelModal } from './DeleteChannelModal';
import { ForwardMessageDialog } from './ForwardMessageDialog';
import { askWhereToForward, forwardChoices } from './forwarding';
import { useOpenDialog } from './open-dialog';

afterEach(() => localStorage.clear());

const OWEN = { id: 101, name: 'Owen Treharne', image: '' };
const HANA = { id: 102, name: 'Hana Sakamoto', image: '' };

const refusal = new RequestError('Invalid', {
  status: 422,
  data: { message: 'Invalid', errors: { name: ['There is a channel of this name.'] } },
});

const button = (name: string) => screen.getByRole('button', { name });

it('creates a channel with the people picked, and keeps everything when the server refuses', async () => {
  const onClose = vi.fn();
  let agree = () => {};
  const onConfirm = vi
    .fn()
    .mockRejectedValueOnce(refusal)
    .mockReturnValueOnce(
      new Promise<void>((resolve) => {
        agree = resolve;
      }),
    );
  render(<CreateChannelModal people={[OWEN, HANA]} onConfirm={onConfirm} onClose={onClose} />);
  await userEvent.keyboard(' weir {Enter}');
  await userEvent.keyboard('han{Enter}{Enter}');
  await userEvent.click(button('Remove Owen Treharne'));
  await userEvent.click(button('Confirm Now'));
  expect((await screen.findByRole('alert')).textContent).toBe('There is a channel of this name.');
  expect(onClose).not.toHaveBeenCalled();

  await userEvent.click(button('Confirm Now'));
  await userEvent.keyboard('{Escape}');
  expect(onClose).not.toHaveBeenCalled();
  agree();
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(onConfirm.mock.calls).toEqual([
    ['weir', [102]],
    ['weir', [102]],
  ]);
});

it('adds people by the keys that choose them everywhere', async () => {
  const onAddMember = vi.fn().mockResolvedValue(undefined);
  render(<AddPeopleModal people={[OWEN, HANA]} onAddMember={onAddMember} onClose={() => {}} />);
  await userEvent.keyboard('sak{Enter}owe{Enter}');
  expect(onAddMember.mock.calls).toEqual([[HANA], [OWEN]]);
});

it('a double click on a name picks nobody else, and the keys go on below who was picked', async () => {
  const people = [OWEN, HANA, { id: 103, name: 'Leila Farrokh', image: '' }];
  render(<CreateChannelModal people={people} onConfirm={vi.fn()} onClose={() => {}} />);
  await userEvent.keyboard('weir{Enter}');
  await userEvent.dblClick(screen.getByRole('option', { name: 'Owen Treharne' }));
  expect(screen.getByText('Selected (1)')).toBeTruthy();
  await userEvent.keyboard('{ArrowDown}{Enter}');
  expect(screen.getAllByRole('option').map(({ textContent }) => textContent)).toEqual(['Hana Sakamoto']);
});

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
  const channels = [
    { id: 1, name: 'weir' },
    { id: 2, name: 'read only', can_send_message: false },
    { id: 3, name: 'left', membership_status: 'left' },
  ].map(groupConversationOf);
  const choices = forwardChoices(colleagues, channels);
  expect(choices.map(({ name }) => name)).toEqual(['Colleague 1', 'Colleague 2', 'weir']);

  const onForward = vi.fn().mockRejectedValueOnce(refusal).mockResolvedValue(undefined);
  const onClose = vi.fn();
  render(
    <ForwardMessageDialog
      messageId={7}
      messagePreview="The post is straight."
      choices={choices}
      onForward={onForward}
      onClose={onClose}
    />,
  );
  await userEvent.click(screen.getByRole('option', { name: 'weir' }));
  await userEvent.type(screen.getByPlaceholderText('Search chats...'), 'league 1{Enter}');
  await userEvent.type(screen.getByPlaceholderText('Add a message (optional)'), '  {Enter}');
  expect((await screen.findByRole('alert')).textContent).toBe('There is a channel of this name.');
  await userEvent.click(button('Forward'));
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(onForward).toHaveBeenLastCalledWith([{ group_id: 1 }, { receiver_id: 1 }], undefined);
});

const anything = { onConfirm: vi.fn(), onForward: vi.fn(), onClose: vi.fn(), people: [OWEN], choices: [] };

it.each([
  ['Enter Channel Name', () => <CreateChannelModal {...anything} />],
  [
    'Add a message (optional)',
    () => <ForwardMessageDialog messageId={8} messagePreview="The post is straight." {...anything} />,
  ],
])('what was written as "%s" is there again after a press beside the dialog', async (field, dialog) => {
  const { unmount } = render(dialog());
  await userEvent.type(screen.getByPlaceholderText(field), 'weir, 2 * 3');
  unmount();
  render(dialog());
  expect(screen.getByPlaceholderText<HTMLInputElement>(field).value).toBe('weir, 2 * 3');
});

it('names in the dialog also whom an edit has added to the message', () => {
  askWhereToForward({ id: '7', message: '**Ask** @102' } as ChatMessage, [OWEN, HANA]);
  const { result } = renderHook(useOpenDialog);
  expect(result.current).toEqual({ kind: 'forward', messageId: 7, preview: 'Ask @Hana Sakamoto' });
});
