/** Windows beside the main one: pop-out chats and outside pages. */
import type { BrowserWindow } from 'electron';
import type { OpenChatRequest } from '../../bridge';
import { args, flag, record } from '../pages/checks';
import { onRequest } from '../pages/ipc';
import { openPage, openWindow } from '../pages/windows';
import { closeAnswerable } from '../utils/show-notification';

const size = { width: 1200, height: 800 };

const chatWindows = new Set<BrowserWindow>();

export function setupChatWindowHandler(): void {
  const chat = (value: unknown): value is OpenChatRequest =>
    record<OpenChatRequest>(value) && flag(value.isGroup);
  onRequest(
    'window:openChat',
    args(chat),
    ([request]) => {
      const route = `/popout-chat?${chatQuery(request)}`;
      const window = openPage(route, { ...size, title: request.chatName || 'Chat' });
      chatWindows.add(window);
      window.once('closed', () => chatWindows.delete(window));
      window.webContents.on('will-prevent-unload', (event) => event.preventDefault());
    },
    'Error opening chat window:',
  );
}

/** A conversation belongs to one employee in one workspace: its windows and notices go with them. */
export function closeConversations(): void {
  for (const window of chatWindows) window.close();
  closeAnswerable();
}

export function chatQuery({ chatName, isGroup, conversationId, groupId }: OpenChatRequest): URLSearchParams {
  const query = new URLSearchParams({ chatName: chatName || 'Chat', isGroup: String(isGroup) });
  if (conversationId) query.set('conversationId', String(conversationId));
  if (groupId) query.set('groupId', String(groupId));
  return query;
}

/** Opens a window on an outside page, without the desktop bridge. */
export async function openUrlWindow(url: string): Promise<void> {
  if (!/^https?:/i.test(url)) throw new Error('Only web addresses can be shown');
  const window = openWindow({ ...size, title: 'Loading...', show: false });
  window.once('ready-to-show', () => window.show());
  // The page cannot keep its window open.
  window.webContents.on('will-prevent-unload', (event) => event.preventDefault());
  await window.loadURL(url).catch((error) => {
    if (window.isDestroyed()) throw error;
    // The page redirected before it was complete, which is no failure.
    if (error.code === 'ERR_ABORTED' && window.webContents.isLoading()) return;
    window.destroy();
    throw error;
  });
}
