export { lastBlanks, noteLastBlanks } from './last-blank';
export { type DescriptionEditorHandle, RichDescriptionEditor } from './RichDescriptionEditor';
export { countCodePoints } from './write-markdown';
