import { withoutMarksOfText } from '../../core/text/plain-signs';

const NAMES = 'rivive tasks ai|rivive ai|rivive-tasks|rivive|gpt';
/** "info@rivive.com" is an address. */
const TAG = `(?<![^\\s(])@(?:${NAMES})\\b`;
const TAGGED = new RegExp(TAG, 'i');
const TAGS = new RegExp(`${TAG}[,:]?\\s*`, 'gi');

/** Whether a message asks the assistant for something. */
export const mentionsAssistant = (text: string): boolean => TAGGED.test(text);

/** What the assistant is asked. */
export const stripAssistantTag = (text: string): string =>
  withoutMarksOfText(text.replace(TAGS, '').trim() || text.trim());
