import { forgetOnWorkspaceChange } from '../data/workspace';

/** The assistant takes these from here when it opens: a question for a new chat, or a chat to open. */
const PENDING_PROMPT = 'rivive.gpt.pendingPrompt';
const OPEN_CHAT = 'rivive.gpt.openChatId';

/** Opens the assistant, which is asked at once. */
export function openAssistantWithPrompt(navigate: (to: string) => void, prompt: string): void {
  sessionStorage.setItem(PENDING_PROMPT, prompt);
  navigate('/gpt');
}

/** Returns what another screen left for the assistant, once. */
export function takeHandOver(): { chatId?: string; prompt?: string } {
  const [chatId, prompt] = [OPEN_CHAT, PENDING_PROMPT].map((key) => {
    const value = sessionStorage.getItem(key);
    sessionStorage.removeItem(key);
    return value?.trim() || undefined;
  });
  return chatId ? { chatId } : { prompt };
}

// What could not be taken yet was asked at the company that is left.
forgetOnWorkspaceChange(takeHandOver);
