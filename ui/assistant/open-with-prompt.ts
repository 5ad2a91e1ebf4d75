/** The assistant takes the prompt from here as soon as it is ready, and begins a new chat with it. */
const PENDING_PROMPT = 'rivive.gpt.pendingPrompt';

/** Opens the assistant, which is asked at once. */
export function openAssistantWithPrompt(navigate: (to: string) => void, prompt: string): void {
  sessionStorage.setItem(PENDING_PROMPT, prompt);
  navigate('/gpt');
}
