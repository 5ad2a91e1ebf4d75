import { useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { ToastCard, toast } from '../../../core/toast';

const SHOWN_FOR = 10_000;

/** What came of something that was done with a message. */
export interface Notice {
  type: 'success' | 'error' | 'info';
  title: string;
  description: string;
  actionLabel?: string;
  onAction?(): void;
}

/**
 * A message's own notice in the corner of the window, one at a time. A row that has left the list meanwhile leaves it to
 * the window to tell.
 */
export function useNotice() {
  const [notice, setNotice] = useState<Notice | null>(null);
  const isShown = useRef(true);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  useEffect(() => {
    if (!notice) return;
    const timer = setTimeout(setNotice, SHOWN_FOR, null);
    return () => clearTimeout(timer);
  }, [notice]);

  return {
    notify(next: Notice): void {
      if (isShown.current) setNotice(next);
      else toast[next.type](next.title, next.description);
    },
    notice:
      notice &&
      createPortal(
        <div className="fixed right-10 bottom-10 z-toast w-80 animate-rise">
          <ToastCard {...notice} onClose={() => setNotice(null)} />
        </div>,
        document.body,
      ),
  };
}
