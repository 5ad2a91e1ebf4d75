import { useEffect, useRef, useState } from 'react';
import { toast } from './toast';

/**
 * Submits a form. A failure is the form's `error`, or a toast under the title when the form is gone
 * by then.
 */
export function useSubmit(failureTitle: string) {
  const [submitting, setSubmitting] = useState(false);
  const [error, setError] = useState('');
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  async function submit(send: () => Promise<void>): Promise<void> {
    setError('');
    setSubmitting(true);
    try {
      await send();
    } catch (failure) {
      const { message } = failure as Error;
      if (isShown.current) setError(message);
      else toast.error(failureTitle, message);
    } finally {
      setSubmitting(false);
    }
  }

  return { submitting, error, submit };
}
