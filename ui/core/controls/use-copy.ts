import { useEffect, useState } from 'react';

const SHOWN_FOR = 1500;

/** Puts a text on the clipboard, and tells for a moment that it is there. */
export function useCopy(text: string) {
  const [isCopied, setCopied] = useState(false);
  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(setCopied, SHOWN_FOR, false);
    return () => clearTimeout(timer);
  }, [isCopied]);
  const copy = () =>
    navigator.clipboard.writeText(text).then(
      () => setCopied(true),
      () => {},
    );
  return { isCopied, copy };
}
