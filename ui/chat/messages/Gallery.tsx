/*
 * Shows messages of every kind side by side, with a menu to choose between made-up states, the
 * composers and the stored chats of the demo company. The chosen name leads to a path, the path to
 * a request, and the answer is turned into the same props that the made-up states have, so one
 * list draws both. Answering a stored message opens its thread beside the list; the other actions
 * change nothing.
 */
import { useState } from 'react';
import { cn } from '../../core/controls';
import { useAnswer } from '../../core/data/queries';
import { request } from '../../core/request';
import { getSessionEmployee } from '../../core/session';
import { type ChatMessage, type ServerChatMessage, transformMessage } from '../data/records';
import { GalleryComposers } from './composer/GalleryComposers';
import { MessageItem } from './item/MessageItem';
import type { MessageItemProps } from './item/types';
import { MessageRegion } from './MessageRegion';
import type { GroupMember } from './text/people';
import { GalleryThread } from './thread/GalleryThread';

/** The demo company's conversations hold every kind of message. */
const CHATS = {
  'spring-site-visits': 'group/messages/502',
  general: 'group/messages/504',
  'calibration-questions': 'group/messages/506',
  'river-board': 'group/messages/503',
  'depot-move': 'group/messages/505',
  'gauge-firmware': 'group/messages/501',
  'Owen Treharne': 'messages/103',
  'Mateus Barreto': 'messages/104',
  'Rosalind Pike': 'messages/107',
};

/**
 * Resolves at once without doing anything, so pinning or deleting can be tried here and the
 * message stays as it is.
 */
const nothing = async () => {};
/**
 * Spread before the props of each message. `onReplyInThread` is replaced further down, where the
 * gallery opens a thread.
 */
const ACTIONS = {
  onReplyInThread: nothing,
  onPin: nothing,
  onUnpin: nothing,
  onForward: nothing,
  onReact: nothing,
  onRemoveReaction: nothing,
  onEdit: nothing,
  onDelete: nothing,
  onResend: nothing,
  onMentionClick: console.log,
  onAvatarClick: console.log,
  onAgentClick: console.log,
};

/**
 * Sender of all the states below. As it is the same in each, the time alone decides which stand
 * together: 1 and 2 both have 11:20 AM and are grouped, while 3 with 11:22 AM begins anew.
 */
const INES = { sender_id: 101, name: 'Ines Halvorsen', isOwnMessage: true };
const picture = (name: string) => ({ file_url: `VAVIRORORO/demo/${name}`, file_name: name, type: 'image' });
/**
 * Used by the first two states, once on their way and once arrived, so that both looks can be
 * compared. Three is also the number at which the grid draws a wide tile.
 */
const THREE = ['van.svg', 'crane.svg', 'staff.svg'].map(picture);

/** What a message looks like on its way, and where it did not come through. */
const STATES: MessageItemProps[] = [
  { ...INES, id: 1, time: '11:20 AM', message: 'Here are all three.', uploading: true, attachments: THREE },
  { ...INES, id: 2, time: '11:20 AM', message: 'And here they are.', attachments: THREE },
  {
    ...INES,
    id: 3,
    time: '11:22 AM',
    message: 'And this is the line that sent it: `alert.send(to=old + new)`',
    status: 'error',
  },
  { ...INES, id: 4, time: '11:23 AM', message: 'Gone', is_deleted: true },
  { ...INES, id: 5, time: '11:24 AM', message: 'This is where a jump has led.', highlighted: true },
  { ...INES, id: 6, time: '11:25 AM', message: 'Seen in a thread.', isThreadMessage: true },
  {
    ...INES,
    id: 7,
    time: '11:26 AM',
    message: 'Nobody may react here.',
    hideActions: true,
    reactions: [{ emoji: '👍', count: 2, users: [] }],
  },
  { ...INES, id: 8, time: '11:27 AM', message: 'A draft waits below.', hasThreadDraft: true },
  {
    ...INES,
    id: 9,
    time: '11:28 AM',
    message: '',
    imageAttachment: { src: 'gone.png', alt: '', width: 100, height: 100 },
  },
  {
    ...INES,
    id: 10,
    time: '11:29 AM',
    message: '',
    videoAttachment: { src: 'VAVIRORORO/demo/weir.webm', fileName: 'weir.webm' },
  },
];

/**
 * The messages lie two levels down, under `messages.data`. `members` may be absent and is then
 * handed on as undefined.
 */
interface ChatAnswer {
  data: { messages: { data: ServerChatMessage[] }; members?: GroupMember[] };
}

/**
 * The ids are compared as texts, so that 101 and "101" are the same employee.
 */
function propsOf(message: ChatMessage): MessageItemProps {
  return {
    ...message,
    isOwnMessage: String(message.sender_id) === String(getSessionEmployee()?.id),
  };
}

/**
 * Must not be a key of `CHATS`: it is the missing path that keeps the request from being made.
 */
const WRITING = 'Writing';

/** Every kind of message, to look at and to try. */
export function Gallery() {
  // The part behind the last # names the first choice: "#general" opens `general`, and %20 becomes
  // a space. Without one the name is empty and the states are shown. Later choices in the menu do
  // not change the address.
  const [chat, setChat] = useState(decodeURIComponent(location.hash.split('#').at(-1) ?? ''));
  // Undefined for every name that is not in `CHATS`, which means the states or the composers. The
  // end of the path also serves as the group of an open thread: 'group/messages/502' gives 502.
  const path = CHATS[chat as keyof typeof CHATS];
  // The path is part of the key, so each chat has its own answer. Without a path, nothing is asked
  // for.
  const { value } = useAnswer<ChatAnswer>({
    queryKey: ['gallery', path],
    queryFn: () => request(`/employee/chat/${path}`),
    enabled: path !== undefined,
  });
  const members = value?.data.members;
  const [thread, setThread] = useState<ChatMessage | null>(null);
  // The order of the answer is turned round here, before the props are made. `stored` and
  // `messages` thus agree place by place, and the index of a row finds the message whose thread is
  // to open. Reversing only one of them would open the wrong thread.
  const stored = (value?.data.messages.data ?? []).map((one) => transformMessage(one, members)).toReversed();
  const messages = path ? stored.map(propsOf) : STATES;
  // Tells whether the message at `index` and the one after it have the same sender and the same
  // time. A row asks it twice: with `index - 1` for what stands above and with `index` for what
  // stands below. Beyond either end of the list the answer is false.
  const isContinued = (index: number): boolean => {
    const [one, next] = [messages[index], messages[index + 1]];
    return next !== undefined && one?.sender_id === next.sender_id && one?.time === next.time;
  };
  return (
    <div className="relative flex h-full">
      <nav className="w-list shrink-0 border-r border-line p-2">
        {['States', WRITING, ...Object.keys(CHATS)].map((name) => (
          <button
            key={name}
            type="button"
            onClick={() => setChat(name)}
            className={cn(
              'block h-8 w-full rounded-md px-3 text-left hover:bg-hover',
              name === chat && 'bg-selected',
            )}
          >
            {name}
          </button>
        ))}
      </nav>
      <MessageRegion className="block scroll-y py-8 pr-6 pl-8 max-xl:pr-2 max-xl:pl-4">
        {chat === WRITING && <GalleryComposers />}
        {(chat === WRITING ? [] : messages).map((message, index) => (
          <MessageItem
            key={message.id}
            {...ACTIONS}
            {...message}
            onReplyInThread={() => setThread(stored[index] ?? null)}
            groupMembers={members}
            hoverFullBleed
            isGrouped={isContinued(index - 1)}
            isNextGrouped={isContinued(index)}
          />
        ))}
      </MessageRegion>
      {thread && (
        <GalleryThread
          message={thread}
          groupId={Number(path?.split('/').at(-1))}
          members={members}
          onClose={() => setThread(null)}
        />
      )}
    </div>
  );
}
