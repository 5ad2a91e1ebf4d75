import { useSubmit } from '../../../core/controls/use-submit';
import { useTypeOn } from '../../../core/window/use-write-on';

/**
 * What a dialog is there to do. It closes once that is done; when it fails, the dialog stays as it is and says why, in
 * the words of `failed` where nobody gives better ones.
 */
export function useDialogAction(failed: string, onClose: () => void) {
  const { submitting, error, submit } = useSubmit(failed);
  useTypeOn(submitting);

  const perform = (action: () => Promise<unknown>): Promise<unknown> =>
    submit(async () => {
      await action();
      onClose();
    });

  return {
    isBusy: submitting,
    error,
    perform,
    /** For a dialog that stays until the server has answered. */
    closeUnlessBusy: () => {
      if (!submitting) onClose();
    },
  };
}
