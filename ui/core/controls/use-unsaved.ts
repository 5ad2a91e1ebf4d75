import { useEffect } from 'react';
import { askBeforeLeaving } from '../window/leaving';
import { confirmDialog } from './ask';

export const mayDiscard = (): Promise<boolean> =>
  confirmDialog({
    title: 'Discard your changes?',
    text: 'What you have written is not saved yet.',
    action: 'Discard',
    danger: true,
  });

/** What was written here is not lost without a question. */
export function useUnsaved(isUnsaved: boolean): void {
  useEffect(() => (isUnsaved ? askBeforeLeaving(mayDiscard) : undefined), [isUnsaved]);
}
