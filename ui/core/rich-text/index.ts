export { countCharacters } from './character-limit';
export { RichTextField } from './RichTextField';
export { parseHtml, sanitizeSummaryHtml } from './sanitize';
export { useEditorBase } from './use-editor-base';
export { replaceText, useRichText } from './use-rich-text';
