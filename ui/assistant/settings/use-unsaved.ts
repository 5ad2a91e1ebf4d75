import { useEffect } from 'react';
import { confirmDialog } from '../../core/controls';
import { askBeforeLeaving } from '../../core/window/leaving';

const mayDiscard = (): Promise<boolean> =>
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
