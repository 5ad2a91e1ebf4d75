export { type DescriptionEditorHandle, RichDescriptionEditor } from './RichDescriptionEditor';
