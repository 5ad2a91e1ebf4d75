import { orWriteOn } from '../window/leaving';
import { confirmDialog } from './ask';

/** Leaves a form: at once, or after a question where something unsaved would be lost with it. */
export async function leaveForm(isUnsaved: boolean, leave: () => void): Promise<void> {
  const question = {
    title: 'Discard your changes?',
    text: 'What you have written is not saved yet.',
    action: 'Discard',
    danger: true,
  };
  if (!isUnsaved || (await orWriteOn(confirmDialog(question)))) leave();
}
