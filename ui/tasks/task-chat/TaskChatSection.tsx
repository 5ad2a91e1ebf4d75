/*
 * Shows the chat of a task, with its messages, the field to write in, its pictures and a place to
 * drop files. The group comes from the chat's details or else from the task, and `TaskChat` is
 * mounted for it. There one `chat` from `useMessages` is shared by the list, the composer and the
 * actions on messages, while the `input` handle lets the code around the composer focus its field
 * and attach files to it.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import {
  ChatComposer,
  type ChatInputHandle,
  ChatPictures,
  EmptyChat,
  type GroupMember,
  type MentionTarget,
  MessageArea,
  type MessageListContext,
  taskChatDetails,
  useMessageActions,
  useMessages,
  validateFile,
} from '../../chat';
import { DropNotice, FailedState, MessageListSkeleton } from '../../core/controls';
import { useAnswer } from '../../core/data/queries';
import { listen } from '../../core/events';
import { answerNotices } from '../../core/notifications';
import { useAuthContext } from '../../core/session';
import { toast } from '../../core/toast';
import { useFileDrop } from '../../core/uploads';
import { isLookedAt } from '../../core/window/looking';
import { giveTyped, isLedToField } from '../../core/window/typed-ahead';
import { useWriteOn } from '../../core/window/use-write-on';
import type { Task } from '../data/records';
import { markTaskChatRead } from './read';

/**
 * One array for all renders: a fresh `[]` as the default would make `context` anew each time.
 */
const NOBODY: readonly GroupMember[] = [];

const NOTHING_YET = (
  <EmptyChat
    title="Welcome to Task Chat"
    text={['Start collaborating with your team on this task.', 'Share updates, files, and discuss progress.']}
  />
);

const showPerson = ({ name, email }: MentionTarget): void => toast.info(name, email || 'Team member');

interface TaskChatProps {
  task: Task;
  groupId: number;
  members?: readonly GroupMember[];
}

function TaskChat({ task, groupId, members = NOBODY }: TaskChatProps) {
  const { id: taskId } = task;
  const { id: userId = 0, name, profile_image } = useAuthContext().employee ?? {};
  const input = useRef<ChatInputHandle>(null);
  // Stays the same object until one of the ids changes, as both the list and the composer receive
  // it.
  const id = useMemo(() => ({ groupId, taskId }), [groupId, taskId]);
  const self = { userId, currentUserName: name, currentUserAvatar: profile_image ?? undefined };
  const chat = useMessages({ ...id, ...self });
  const { messages } = chat;
  const [picture, setPicture] = useState<string>();
  const actionsFor = useMessageActions(chat, setPicture);
  const context = useMemo(
    (): MessageListContext => ({ userId, members, pins: [], actionsFor, onPersonClick: showPerson }),
    [userId, members, actionsFor],
  );
  // Those that were unread when the chat was opened, until they are read.
  const [unread, setUnread] = useState(task.unread_chat_count ?? 0);
  const { isOver, handlers } = useFileDrop((files) => {
    // A file that does not pass is skipped, and those after it are still looked at.
    for (const file of files) if (validateFile(file)) input.current?.setAttachment(file);
  });

  const frame = useRef<HTMLDivElement>(null);
  // The comparison turns the undefined of a frame that is not mounted into a plain no.
  useWriteOn(input, (pressed) => frame.current?.contains(pressed) === true);

  // Anyone who was led here by a notice answers it at once.
  useEffect(() => {
    // Runs on mounting and again on each event that opens this task. Without the first check,
    // merely opening a task would pull the focus into its chat.
    const write = () => {
      if (!isLedToField()) return;
      input.current?.focus();
      giveTyped();
    };
    // Covers a chat that was mounted by the opening itself, whose event may have passed before the
    // listeners below were there.
    write();
    // The task may lie open already.
    const ends = (['open-task', 'app:navigate-to-task'] as const).map((event) =>
      listen(event, ({ taskId: opened }) => String(opened) === String(taskId) && write()),
    );
    return () => {
      for (const end of ends) end();
    };
  }, [taskId]);

  useEffect(() => {
    answerNotices({
      // Compared as text, since the id may come as "12" where the task has 12.
      isOpenTaskChatFocused: (open) => String(open) === String(taskId) && isLookedAt(),
    });
    // Puts a plain no in place of the answer; the old one would go on naming this task as open
    // after it was left.
    return () => answerNotices({ isOpenTaskChatFocused: () => false });
  }, [taskId]);

  return (
    <div ref={frame} className="@container relative flex min-h-0 flex-1 flex-col" {...handlers}>
      <MessageArea
        id={id}
        chat={chat}
        context={context}
        unread={unread}
        opensAtNew
        onRead={() => {
          markTaskChatRead(taskId, groupId);
          // The task's count is only the first value of this state, so a later change of the task
          // does not bring it to 0.
          setUnread(0);
        }}
        empty={NOTHING_YET}
      />
      <ChatComposer
        id={id}
        placeholder="Message in this task chat"
        chat={chat}
        members={members}
        userId={userId}
        input={input}
      />
      {isOver && <DropNotice title="Drop files here" text="Release to upload to task chat" />}
      <ChatPictures messages={messages} opened={picture} onClose={() => setPicture(undefined)} />
    </div>
  );
}

/** What is said about a task. A personal one has no chat. */
export function TaskChatSection({ task }: { task: Task }) {
  const { value, error, reload } = useAnswer(taskChatDetails(task.id));
  // The task may name its channel, and its messages need not wait.
  const groupId = value?.group_id ?? task.chat_group_id;
  // The key mounts a new chat when the group changes, so the unread count and the opened picture
  // start over. As this comes before the check for an error, a task that names its group shows its
  // chat even if the details fail, then without members.
  if (groupId) return <TaskChat key={groupId} task={task} groupId={groupId} members={value?.members} />;
  if (error)
    return (
      <FailedState
        title="Failed to load task chat"
        text={error}
        onRetry={() => void reload()}
        className="flex-1 justify-center"
      />
    );
  return <MessageListSkeleton count={5} className="min-h-0 flex-1 overflow-hidden px-5 pt-5" />;
}
