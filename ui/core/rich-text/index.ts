export { countCharacters } from './character-limit';
export { RichTextField } from './RichTextField';
export { sanitizeSummaryHtml } from './sanitize';
export { replaceText, useRichText } from './use-rich-text';
