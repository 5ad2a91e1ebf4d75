import { useEffect, useEffectEvent } from 'react';
import { askBeforeLeaving, orWriteOn } from '../window/leaving';
import { confirmDialog } from './ask';

const mayDiscard = (): Promise<boolean> =>
  confirmDialog({
    title: 'Discard your changes?',
    text: 'What you have written is not saved yet.',
    action: 'Discard',
    danger: true,
  });

/** Leaves a form: at once, or after a question where something unsaved would be lost with it. */
export async function leaveForm(isUnsaved: boolean, leave: () => void): Promise<void> {
  if (!isUnsaved || (await orWriteOn(mayDiscard()))) leave();
}

/** What was written here is not lost without a question. `discard` gives up what is kept of it. */
export function useUnsaved(isUnsaved: boolean, discard: () => void): void {
  const ask = useEffectEvent(async () => {
    const isDiscarded = await mayDiscard();
    if (isDiscarded) discard();
    return isDiscarded;
  });
  useEffect(() => (isUnsaved ? askBeforeLeaving(() => ask()) : undefined), [isUnsaved]);
}
