import { inThisWorkspace } from '../../../core/data/workspace';
import { networkManager } from '../../../core/network';
import { assertOnline } from '../../../core/request';
import { getSessionEmployee } from '../../../core/session';
import { toast } from '../../../core/toast';
import type { ChatMessage, SendMessageOptions } from '../records/message';
import { type Author, pendingMessage, type Upload, uploadingMessage } from '../records/pending-message';
import { type ChatId, chatKey } from '../state/chats';
import { dropped, entryOf, moved, newestKnown, type OutboxEntry, written } from '../state/outbox';
import { numberOf } from '../state/timeline';
import { applyChange, chatStore, me, self } from '../store';
import { MAX_RETRIES, settled } from './sender';
import { messageOf, PAGE } from './sent';
import { openOutbox } from './share';

let lastMoment = 0;

/** The time now, yet never the same twice: it names a row. */
function nextMoment(): number {
  lastMoment = Math.max(Date.now(), lastMoment + 1);
  return lastMoment;
}

type Given = Pick<OutboxEntry, 'state' | 'tries' | 'isByAssistant'>;

const entry = (chat: ChatId, row: ChatMessage, given: Given): OutboxEntry => ({
  id: row.id,
  chat,
  employeeId: me(),
  companyId: getSessionEmployee()?.company_id ?? 0,
  after: newestKnown(chatStore.getState(), chat),
  savedAt: Date.now(),
  page: PAGE,
  row,
  ...given,
});

/** Sends a message, now or when there is a network. Its row is in the chat when this returns. */
export function sendToChat(chat: ChatId, author: Author, text: string, options?: SendMessageOptions): void {
  if (!text.trim() && !options?.keyPath && !options?.attachments?.length) return;
  const row = pendingMessage(`temp-${nextMoment()}`, author, text, options);
  applyChange(
    written(entry(chat, row, { state: 'queued', tries: networkManager.isOnline ? 1 : MAX_RETRIES })),
  );
}

/** Sends a message again that the server has refused or that was given up. */
export function resend(id: string): void {
  const failed = entryOf(chatStore.getState(), id);
  if (failed?.state !== 'failed') return;
  if (networkManager.isOnline) applyChange(moved(id, 'queued', { tries: 1, page: PAGE }));
  else toast.error('No internet connection', 'Reconnect, then resend the message.');
}

/**
 * Sends a message of the assistant in the employee's name. Returns the number that the server gave it. What was not sent
 * stays in the chat with "Retry"; the same words to the same chat are that message again, and go out once.
 */
export async function deliver(chat: ChatId, text: string): Promise<number> {
  assertOnline();
  openOutbox();
  const isSame = (one: OutboxEntry) =>
    one.isByAssistant && chatKey(one.chat) === chatKey(chat) && one.row._resendArgs?.messageText === text;
  const known = chatStore.getState().outbox.find(isSame);
  const id = known?.id ?? `temp-${nextMoment()}`;
  if (known) resend(id);
  else {
    const row = pendingMessage(id, self(), text);
    applyChange(written(entry(chat, row, { state: 'queued', tries: 1, isByAssistant: true })));
  }
  const last = await inThisWorkspace(settled(id));
  const message = messageOf(last, chatStore.getState());
  if (!message) throw new Error(last.reason);
  return numberOf(message.id);
}

/** Shows a file that uploads. Anyone who uploads it sends it as well. */
export function addUpload(chat: ChatId, author: Author, upload: Upload): string {
  const row = uploadingMessage(`uploading-${nextMoment()}`, author, upload);
  applyChange(written(entry(chat, row, { state: 'uploading', tries: 0 })));
  return row.id;
}

export function updateUpload(id: string, fields: Partial<ChatMessage>): void {
  const upload = entryOf(chatStore.getState(), id);
  if (upload) applyChange(written({ ...upload, row: { ...upload.row, ...fields } }));
}

export const removeUpload = (id: string): void => applyChange(dropped(id));

export { openOutbox };
