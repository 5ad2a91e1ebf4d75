export { countCharacters } from './character-limit';
export { FormattingToolbar } from './FormattingToolbar';
export { applyFormat, type Format, type FormatStates, formatStates } from './formats';
export { RichTextField } from './RichTextField';
export { type Run, splitEdges, writeRuns } from './runs';
export { parseHtml, sanitizeSummaryHtml } from './sanitize';
export { replaceDocument, useEditorBase } from './use-editor-base';
export { replaceText, useRichText } from './use-rich-text';
