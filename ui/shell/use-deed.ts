import { useEffect, useRef, useState } from 'react';
import { toast } from '../core/toast';

/**
 * Carries out what a form was sent for. A failure is the form's `error`, or a toast under the title when the form is
 * gone by then.
 */
export function useDeed(failureTitle: string) {
  const [working, setWorking] = useState(false);
  const [error, setError] = useState('');
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  async function carryOut(deed: () => Promise<void>): Promise<void> {
    setError('');
    setWorking(true);
    try {
      await deed();
    } catch (failure) {
      const { message } = failure as Error;
      if (isShown.current) setError(message);
      else toast.error(failureTitle, message);
    } finally {
      setWorking(false);
    }
  }

  return { working, error, carryOut };
}
