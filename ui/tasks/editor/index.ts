export { asWritten, noteWritten } from './as-written';
export { type DescriptionEditorHandle, RichDescriptionEditor } from './RichDescriptionEditor';
export { countCodePoints } from './too-long';
