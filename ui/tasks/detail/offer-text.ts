import { confirmDialog, copyText } from '../../core/controls';
import { RecentKeys } from '../../core/data/recent-keys';
import { attempt } from '../../core/request';
import { toast } from '../../core/toast';
import { afterTyping } from '../../core/window/after-typing';
import { holdTyping } from '../../core/window/typed-ahead';

/** Several places hear of one deletion. */
const offered = new RecentKeys(10_000);

/**
 * Of a task that colleagues have taken away nothing shows any more, and not everybody can bring it back: what somebody was writing
 * there is offered to be used elsewhere. `task` names one that was not open.
 */
export function offerText(text: string, task?: string): void {
  if (!text || offered.isRepeat(text)) return;
  const deleted = task ? `“${task}” was deleted. ` : '';
  afterTyping(async () => {
    const giveTyped = holdTyping();
    const isWanted = await confirmDialog({
      title: 'Your text is kept',
      text: `${deleted}It's there again once the task is back. Until then you can use it elsewhere.`,
      action: 'Copy',
      unasked: true,
    });
    giveTyped();
    if (isWanted && (await attempt("Couldn't copy", copyText(text)))) toast.success('Text copied');
  });
}
