import { useEffect, useEffectEvent, useState } from 'react';
import { onReturn } from '../../core/window/returns';
import { onServerReached, serverModeSync } from '../backend/client';
import { bootstrapAssistant, loadAssistantChatList, retryBootstrapAssistant } from '../backend/sync';
import { conversation } from './conversation';

/** Brings the chats from the server, when the screen opens and when the employee comes back to it. */
export function useChatList() {
  const [state, setState] = useState<'loading' | 'ready' | 'error'>('loading');
  const [error, setError] = useState('');

  async function take(loading: ReturnType<typeof bootstrapAssistant>): Promise<void> {
    setState('loading');
    const result = await loading;
    conversation.readChats();
    setError(result.ok ? '' : result.error || "Couldn't load your chats.");
    setState(result.ok ? 'ready' : 'error');
  }
  const retry = () => void take(retryBootstrapAssistant());

  const retryIfFailed = useEffectEvent(() => void (state === 'error' && retry()));
  const comeBack = useEffectEvent(async () => {
    if (!serverModeSync() || state === 'error') retry();
    else if (await loadAssistantChatList()) {
      conversation.readChats();
      await conversation.catchUp();
    }
  });
  const open = useEffectEvent(async () => {
    const wasOpen = serverModeSync();
    await take(bootstrapAssistant());
    // Since then the employee may have been at another device.
    if (wasOpen) await comeBack();
  });
  useEffect(() => {
    // Those on this device are there at once.
    conversation.readChats();
    conversation.goOn();
    void open();
    const ends = [onReturn(() => void comeBack()), onServerReached(() => retryIfFailed())];
    return () => {
      for (const end of ends) end();
    };
  }, []);

  return { state, error, retry };
}
