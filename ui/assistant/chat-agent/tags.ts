const NAMES = 'rivive tasks ai|rivive ai|rivive-tasks|rivive|gpt';
const TAGGED = new RegExp(`(?:^|[\\s(])@(?:${NAMES})\\b`, 'i');
const TAG = new RegExp(`@(?:${NAMES})\\b[,:]?\\s*`, 'gi');

/** Whether a message asks the assistant for something. */
export const mentionsAssistant = (text: string): boolean => TAGGED.test(text);

/** What the assistant is asked. */
export const stripAssistantTag = (text: string): string => text.replace(TAG, '').trim() || text.trim();
