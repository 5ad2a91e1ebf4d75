import { useEffect, useEffectEvent } from 'react';
import { askBeforeLeaving } from '../window/leaving';
import { confirmDialog } from './ask';

export const mayDiscard = (): Promise<boolean> =>
  confirmDialog({
    title: 'Discard your changes?',
    text: 'What you have written is not saved yet.',
    action: 'Discard',
    danger: true,
  });

/** What was written here is not lost without a question. `discard` gives up what is kept of it. */
export function useUnsaved(isUnsaved: boolean, discard: () => void): void {
  const ask = useEffectEvent(async () => {
    const isDiscarded = await mayDiscard();
    if (isDiscarded) discard();
    return isDiscarded;
  });
  useEffect(() => (isUnsaved ? askBeforeLeaving(() => ask()) : undefined), [isUnsaved]);
}
