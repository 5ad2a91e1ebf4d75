import { useEffect } from 'react';
import type { MessageTarget } from '../../bridge';
import { offDesktopEvent, onDesktopEvent } from '../core/desktop';
import { fire, listen } from '../core/events';
import { currentRoute, navigate } from '../core/window/navigation';

function openChat({ conversationId, groupId, isGroup, messageId, threadId }: MessageTarget): void {
  const target = { conversationId, groupId, isGroup, messageId, threadId };
  console.log('🔗 [APP] Notification clicked — navigating to chat:', target);
  // For a chat screen that is not there yet; one that is hears the event.
  window.__pendingChatDeepLink = target;
  if (currentRoute().pathname !== '/chat') navigate('/chat');
  fire('chat:deep-link', target);
}

function openTask({ taskId }: { taskId?: number }): void {
  console.log(`🔗 [APP] Task notification clicked — navigating to /tasks?taskId=${taskId}`);
  if (taskId === undefined) return;
  navigate(`/tasks?taskId=${taskId}`, { replace: currentRoute().pathname === '/tasks' });
}

/** Leads from a notice that was clicked to what it is about. */
export function NotificationClickNavigator(): null {
  useEffect(() => {
    const clicked = async (_event: object, target: MessageTarget) => {
      // Loaded by the first click: the sign-in form does without it.
      const { typeAhead } = await import('../core/window/typed-ahead');
      typeAhead();
      openChat(target);
    };
    onDesktopEvent('notification:clicked', clicked);
    const ends = [listen('app:navigate-to-chat', openChat), listen('app:navigate-to-task', openTask)];
    return () => {
      offDesktopEvent('notification:clicked', clicked);
      for (const end of ends) end();
    };
  }, []);
  return null;
}

/** These sign in themselves and fire the event while they do; they lead on when they are done. */
const SIGN_IN_ROUTES = ['/auth/handoff', '/login'];

/** Goes home after a change of workspace; at a sign-out the guard there leads on to the sign-in form. */
export function WorkspaceChangeRedirect(): null {
  useEffect(
    () =>
      listen('workspace:changed', () => {
        if (!SIGN_IN_ROUTES.includes(currentRoute().pathname)) navigate('/', { replace: true });
      }),
    [],
  );
  return null;
}
