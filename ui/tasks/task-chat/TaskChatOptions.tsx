/*
 * Offers to clear a task's chat from a menu, and asks before it does so. A choice in the menu sets
 * `scope`, which opens the dialog; the dialog runs the `clear` it was given and, when that
 * succeeds, closes by way of `onClose`, which resets `scope`. The menu needs messages to be there,
 * but the dialog hangs on `scope` and the group alone, so it is not torn down when its own work
 * empties the chat.
 */
import { Ellipsis, Eraser, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { clearTaskChat, taskChatDetails, useHasMessages } from '../../chat';
import {
  AlertDialog,
  AlertDialogCancel,
  AlertDialogContent,
  AlertDialogDescription,
  AlertDialogFooter,
  AlertDialogHeader,
  AlertDialogTitle,
  Button,
  IconButton,
  Menu,
  MenuItem,
} from '../../core/controls';
import { useAnswer } from '../../core/data/queries';
import { attempt } from '../../core/request';
import { toast } from '../../core/toast';

/**
 * Picks the words of the dialog and is also handed to `clearTaskChat` as it stands.
 */
type Scope = 'me' | 'everyone';

const WORDS = {
  me: {
    title: 'Clear chat for you?',
    text: 'All messages up to now will be hidden for you only. Other members will still see them. New messages will show as usual.',
    action: 'Clear for me',
    done: 'Messages are hidden for you. Other members still see them.',
  },
  everyone: {
    title: 'Clear chat for everyone?',
    text: "Every message in this task chat, including replies and uploaded files, will be deleted for all members. This can't be undone.",
    action: 'Clear for everyone',
    done: 'All messages were deleted for everyone.',
  },
};

interface ClearChatDialogProps {
  scope: Scope;
  /** Fails with what the server says. */
  clear(): Promise<void>;
  /**
   * Called after a success too, not only when the employee backs out.
   */
  onClose(): void;
}

function ClearChatDialog({ scope, clear, onClose }: ClearChatDialogProps) {
  // While this is set, both buttons are disabled and the dialog ignores any wish to close it, so a
  // second press cannot send the request again.
  const [isClearing, setClearing] = useState(false);
  const { title, text, action, done } = WORDS[scope];

  async function confirm(): Promise<void> {
    setClearing(true);
    const isCleared = await attempt('Clear Failed', clear(), 'Failed to clear chat');
    // After a failure the dialog stays open with its buttons enabled, so that the employee can try
    // again or cancel.
    if (!isCleared) return setClearing(false);
    toast.success('Chat cleared', done);
    onClose();
  }

  return (
    <AlertDialog open onOpenChange={() => !isClearing && onClose()}>
      <AlertDialogContent>
        <AlertDialogHeader>
          <AlertDialogTitle>{title}</AlertDialogTitle>
          <AlertDialogDescription>{text}</AlertDialogDescription>
        </AlertDialogHeader>
        <AlertDialogFooter>
          <AlertDialogCancel disabled={isClearing}>Cancel</AlertDialogCancel>
          <Button
            variant={scope === 'everyone' ? 'danger' : 'primary'}
            disabled={isClearing}
            onClick={() => void confirm()}
          >
            {isClearing ? 'Clearing…' : action}
          </Button>
        </AlertDialogFooter>
      </AlertDialogContent>
    </AlertDialog>
  );
}

/** What can be done with the chat of a task as a whole; nothing where it has no message or cannot be cleared. */
export function TaskChatOptions({ task }: { task: number }) {
  const { value } = useAnswer(taskChatDetails(task));
  const { group_id: groupId, can_clear_for_everyone: forEveryone } = value ?? {};
  const hasMessages = useHasMessages(groupId);
  // Undefined while no dialog is open.
  const [scope, setScope] = useState<Scope>();
  // A `false` still brings the menu, with "Clear chat for me" alone; undefined, as before the
  // details have come, brings none.
  const isOffered = hasMessages && forEveryone !== undefined;
  return (
    <>
      {isOffered && (
        <Menu
          align="end"
          trigger={
            <IconButton label="Chat options">
              <Ellipsis />
            </IconButton>
          }
        >
          <MenuItem icon={<Eraser />} onSelect={() => setScope('me')}>
            Clear chat for me
          </MenuItem>
          {forEveryone && (
            <MenuItem icon={<Trash2 />} danger onSelect={() => setScope('everyone')}>
              Clear chat for everyone
            </MenuItem>
          )}
        </Menu>
      )}
      {scope && groupId && (
        <ClearChatDialog
          scope={scope}
          clear={() => clearTaskChat(task, groupId, scope)}
          onClose={() => setScope(undefined)}
        />
      )}
    </>
  );
}
