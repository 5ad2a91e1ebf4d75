/** What is said about the tasks. */
import { minutesAfter } from '../../time';
import { type Channel, newChannel } from '../channels';
import { attachmentOf } from '../chats/files';
import { minutesAgo, type Written } from '../chats/written';
import { type Message, newMessage } from '../messages';
import type { Task } from './task';

/**
 * Ids run on from here across the tasks. With the three chats above, which hold 7, 4 and 3
 * messages, they reach 1514, so nothing else may use that range.
 */
const FIRST_MESSAGE = 1501;
/**
 * Employee id, not the person's; the unread counts above apply to this reader alone.
 */
const INES = 101;

/** By identifier, with how many of the last ones Ines has yet to read. */
const said: Record<string, { unread: number; messages: Written[] }> = {
  'GF-118': {
    unread: 3,
    messages: [
      {
        by: 105,
        at: '-1 16:50',
        text: 'Number 7 again, the third time this week. All the others came back.',
        files: ['cold-chamber-march-11.csv'],
      },
      { by: 101, at: '-1 16:58', text: 'Is it the board or the build? Number 7 is the only one on 4.2.0.' },
      { by: 105, at: '-1 17:01', text: 'I’ll put 4.1.8 on it overnight, then we know.' },
      {
        by: 105,
        at: '08:31',
        text: 'It is the build. With 4.1.8 it came back nine times out of nine.',
        reactions: [['👍', [101, 106]]],
      },
      {
        by: 106,
        at: '09:44',
        text: 'The radio is not awake yet when we ask for the time. 4.2.1 waits for it.',
      },
      { by: 106, at: '09:44', text: '@105 could you run the chamber once more before lunch?' },
      { by: 105, at: '09:46', text: 'Running. Result at about half past eleven.' },
    ],
  },
  'RB-241': {
    unread: 1,
    messages: [
      { by: 104, at: '-1 14:14', text: 'Again this night, at 1:52 and 1:58.' },
      {
        by: 111,
        at: '-1 16:31',
        text: 'The harbour office rang. They took the second one for a new flood and woke their diver.',
        reactions: [['😬', [104]]],
      },
      { by: 101, at: '08:40', text: 'I’ll put the two logs side by side this morning.' },
      {
        by: 104,
        at: '10:52',
        text: 'Found it. One reading below the line closes the alert, so the next wave opens a new one.',
      },
    ],
  },
  'RB-236': {
    unread: 2,
    messages: [
      { by: 101, at: '-2 11:05', text: 'Two lines, or one line and a shadow?' },
      { by: 102, at: '09:12', text: 'Two lines. The shadow looks like rain.' },
      { by: 108, at: '09:20', text: 'And the same scale for both, please.' },
    ],
  },
};

/** The channel in which a task is talked about, by those who work on it at the time or have joined. */
export function taskChannel(task: Task, workspace: number): Channel {
  // The name and the empty list of members only fill the places until the getters below replace
  // them. A task without a chat gets a channel with id 0.
  const channel = newChannel(task.chat ?? 0, `Task: ${task.title}`, task.creator, [], {
    workspace,
    task: task.id,
    assistant: true,
  });
  // Getters make the channel follow its task: a new title or follower shows at the next read
  // without any copying. They have no setters, so assigning to name or members throws. Each read
  // of members builds a new array, and pushing to it changes nothing; add to the task instead. The
  // Set keeps someone who is both member and follower from appearing twice.
  return Object.defineProperties(channel, {
    name: { get: () => `Task: ${task.title}` },
    members: { get: () => [...new Set([...task.members, ...task.followers])] },
  });
}

export function taskMessages(tasks: Task[], now: Date): Message[] {
  let id = FIRST_MESSAGE;
  return tasks.flatMap(({ identifier, chat, members }) => {
    // A task that nobody has written about, or a personal one without identifier, yields no
    // messages.
    const { unread, messages } = said[identifier ?? ''] ?? { unread: 0, messages: [] };
    return messages.map(({ by, at: time, text = '', files = [], reactions = [] }, index) => {
      // The times are relative to the start: 08:31 is 173 minutes before it, and -1 16:50 is 1440
      // + 684 - 1010 = 1114 minutes.
      const at = minutesAfter(now, -minutesAgo(time));
      // Counts from the end. In GF-118, 7 messages with 3 unread make those at index 4, 5 and 6
      // news; with 0 unread no index reaches the length.
      const isNews = index >= messages.length - unread;
      const attachments = files.map(attachmentOf);
      // The readers are the task's members without the author; followers are not entered. Everyone
      // has read a message at the moment it was sent, except Ines with the news, who gets null.
      // Two messages can share a time, as those at 09:44 do, and then only the rising id tells
      // their order.
      return newMessage({
        id: id++,
        sender: by,
        group: chat,
        text,
        at,
        type: attachments[0]?.type ?? 'text',
        attachments,
        readers: new Map(
          members
            .filter((reader) => reader !== by)
            .map((reader) => [reader, isNews && reader === INES ? null : at]),
        ),
        reactions: reactions.flatMap(([emoji, from]) =>
          from.map((employee) => ({ employee, emoji, custom: null })),
        ),
      });
    });
  });
}
