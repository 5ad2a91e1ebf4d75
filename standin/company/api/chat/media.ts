/** The pictures, videos and files of a chat, by pages of the messages that brought them. */
import type { Attachment } from '../../demo/messages';
import { type EmployeeContext, type Endpoints, page } from '../../server/endpoints';
import { type Chat, directChat, groupChat, historyOf } from './chats';
import { messageRecord } from './message-record';

/**
 * Used when per_page is missing, zero or not a number.
 */
const PAGE = 20;

/** Videos are files too. Voice notes are said, not shared. */
const KINDS = {
  images: ({ type }: Attachment) => type === 'image',
  videos: ({ type }: Attachment) => type === 'video',
  files: ({ type }: Attachment) => !['image', 'voice', 'audio'].includes(type),
};

/**
 * Builds the handler for one kind. The chat is looked up anew on each request, so the checks in
 * directChat or groupChat run before anything is listed.
 */
const list =
  (kind: keyof typeof KINDS, chatOf: (context: EmployeeContext) => Chat) =>
  (context: EmployeeContext): object => {
    const { records, me, query, url } = context;
    const chat = chatOf(context);
    // Whole messages are kept, not single attachments: one that brought a picture and a document
    // appears under both images and files.
    const messages = historyOf(records, me, chat).filter(({ attachments }) => attachments.some(KINDS[kind]));
    // The history runs oldest first, so it is reversed to put the newest on page 1.
    const { data, ...pages } = page(messages.toReversed(), query.page, Number(query.per_page) || PAGE);
    const path = chat.group ? `groups/${chat.group.id}` : `dm/${context.params.id}`;
    const next = `${url}/api/v1/employee/chat/${path}/${kind}?page=${pages.current_page + 1}`;
    // On the last page there is no next address: 45 messages at 20 a page make three pages, and
    // page 3 answers null.
    return {
      status: true,
      data: {
        [kind]: {
          data: data.map((message) => messageRecord(records, message, me.id)),
          ...pages,
          next_page_url: pages.current_page < pages.last_page ? next : null,
        },
      },
    };
  };

const inDirect = (context: EmployeeContext) => directChat(context, context.params.id);
const inGroup = (context: EmployeeContext) => groupChat(context, context.params.id);

export const media: Endpoints<EmployeeContext> = {
  'GET /chat/dm/:id/images': list('images', inDirect),
  'GET /chat/dm/:id/videos': list('videos', inDirect),
  'GET /chat/dm/:id/files': list('files', inDirect),
  'GET /chat/groups/:id/images': list('images', inGroup),
  'GET /chat/groups/:id/videos': list('videos', inGroup),
  'GET /chat/groups/:id/files': list('files', inGroup),
};
