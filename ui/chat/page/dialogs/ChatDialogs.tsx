/*
 * Draws the dialog that `useOpenDialog` names and joins it to the conversations and the channel
 * operations. Creating and forwarding work on the whole lists; the other kinds need one channel,
 * looked up by `groupId` among the current groups. They all share one `onClose`, which closes the
 * dialog first and may then move the focus to the composer.
 */
import { useState } from 'react';
import { flushSync } from 'react-dom';
import type { PersonOption } from '../../../core/people';
import type { DmConversation, GroupConversation } from '../../data/records/conversation';
import { isSameId } from '../../data/records/sender';
import { chatIn, chatKey } from '../../data/state/chats';
import { me, useChats } from '../../data/store';
import { useConversations } from '../../data/use-conversations';
import { addMember, deleteChannel, leaveChannel, renameChannel } from '../channel-operations';
import { isSameChat } from '../selection';
import { focusComposer } from '../use-composer-focus';
import { viewNow } from '../view';
import { AddPeopleModal } from './AddPeopleModal';
import { CreateChannelModal } from './CreateChannelModal';
import { DeleteChannelModal } from './DeleteChannelModal';
import { EditChannelModal } from './EditChannelModal';
import { ForwardMessageDialog } from './ForwardMessageDialog';
import { forwardChoices } from './forwarding';
import { LeaveChannelModal } from './LeaveChannelModal';
import { type ChatDialog, closeDialog, useOpenDialog } from './open-dialog';

const personOf = ({ employeeId, name, avatar }: DmConversation): PersonOption => ({
  id: employeeId,
  name,
  image: avatar,
});

/** The dialogs of the chat page, of which one is open at most; see `openDialog`. */
export function ChatDialogs() {
  // The key makes a change of kind a new mount, so that `before` is read afresh and no state
  // passes from one kind of dialog to another.
  const dialog = useOpenDialog();
  return dialog ? <OpenDialog key={dialog.kind} dialog={dialog} /> : null;
}

function OpenDialog({ dialog }: { dialog: ChatDialog }) {
  const { conversations, groups } = useConversations();
  // Read once, at the mount: the chat that was open before the dialog did anything.
  const [before] = useState(() => viewNow().open);
  const onClose = () => {
    // The dialog has to be gone, or it would take the focus back from the chat that it has led to.
    flushSync(() => closeDialog(dialog));
    // With the same chat still open, the focus is not sent to the composer from here.
    if (!isSameChat(viewNow().open, before)) focusComposer();
  };

  if (dialog.kind === 'create') {
    // The employee is not offered to themselves as a member to pick.
    const people = conversations.map(personOf).filter(({ id }) => id !== me());
    return <CreateChannelModal people={people} onClose={onClose} />;
  }
  if (dialog.kind === 'forward')
    return (
      <ForwardMessageDialog
        messageId={dialog.messageId}
        messagePreview={dialog.preview}
        choices={forwardChoices(conversations, groups)}
        onClose={onClose}
      />
    );

  // Looked up at each render, so a new name shows, and a channel that has left the list takes its
  // dialog off the screen.
  const channel = groups.find(({ id }) => id === dialog.groupId);
  if (!channel) return null;
  switch (dialog.kind) {
    case 'edit':
      return (
        <EditChannelModal
          groupId={channel.id}
          currentName={channel.name}
          onConfirm={(name) => renameChannel(channel, name)}
          onClose={onClose}
        />
      );
    case 'leave':
      return <LeaveChannelModal onConfirm={() => leaveChannel(channel)} onClose={onClose} />;
    case 'delete':
      return (
        <DeleteChannelModal
          groupName={channel.name}
          onConfirm={() => deleteChannel(channel)}
          onClose={onClose}
        />
      );
    case 'addPeople':
      return <AddPeople channel={channel} employees={conversations.map(personOf)} onClose={onClose} />;
  }
}

interface AddPeopleProps {
  channel: GroupConversation;
  employees: readonly PersonOption[];
  onClose(): void;
}

function AddPeople({ channel: { groupId }, employees, onClose }: AddPeopleProps) {
  const members = useChats((state) => chatIn(state, chatKey({ groupId })).members);
  // While the members are not known, nobody counts as one and all employees are offered. Once the
  // store holds a person as a member, the filter takes them off the list.
  const isMember = ({ id }: PersonOption) => members?.some((member) => isSameId(id, member.id)) ?? false;
  return (
    <AddPeopleModal
      people={employees.filter((person) => !isMember(person))}
      onAddMember={(person) => addMember(groupId, person)}
      onClose={onClose}
    />
  );
}
