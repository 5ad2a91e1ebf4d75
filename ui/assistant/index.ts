export { openAssistantWithPrompt } from './open-with-prompt';
