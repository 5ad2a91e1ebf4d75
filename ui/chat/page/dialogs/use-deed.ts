import { useSubmit } from '../../../core/controls/use-submit';
import { extractServerMessage, extractValidationErrors, type RequestError } from '../../../core/request';

/** Why something was not done: in the server's words where it gives any, what is wrong with a field first. */
export function reasonOf(failure: unknown, otherwise: string): string {
  const { response, message } = failure as Partial<RequestError>;
  if (!response) return message || otherwise;
  const [ofField] = Object.values(extractValidationErrors(response.data) ?? {}).flat();
  return ofField || extractServerMessage(response.data) || otherwise;
}

/**
 * What a dialog is there to do. It closes once that is done; when it fails, the dialog stays as it is and says why, in
 * the words of `failed` where nobody gives better ones.
 */
export function useDeed(failed: string, onClose: () => void) {
  const { submitting, error, submit } = useSubmit(failed);

  const perform = (deed: () => Promise<unknown>): Promise<unknown> =>
    submit(async () => {
      await deed().catch((failure) => {
        throw new Error(reasonOf(failure, failed));
      });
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
