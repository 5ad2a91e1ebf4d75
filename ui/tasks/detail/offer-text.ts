import { confirmDialog } from '../../core/controls';
import { attempt } from '../../core/request';
import { toast } from '../../core/toast';
import { afterTyping } from '../../core/window/after-typing';

/**
 * Of a task that colleagues have taken away nothing shows any more, and not everybody can bring it back: what somebody was writing
 * there is offered to be used elsewhere.
 */
export const offerText = (text: string): unknown =>
  text &&
  afterTyping(async () => {
    const isWanted = await confirmDialog({
      title: 'Your text is kept',
      text: "It's there again once the task is back from the trash. Until then you can use it elsewhere.",
      action: 'Copy',
      first: true,
    });
    if (isWanted && (await attempt("Couldn't copy", navigator.clipboard.writeText(text))))
      toast.success('Text copied');
  });
