import { useEffect, useState } from 'react';

/** Puts a text on the clipboard, and tells for a moment that it is there. */
export function useCopy(text: string, shownForMs = 1500) {
  const [isCopied, setCopied] = useState(false);
  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(setCopied, shownForMs, false);
    return () => clearTimeout(timer);
  }, [isCopied, shownForMs]);
  const copy = () =>
    navigator.clipboard.writeText(text).then(
      () => setCopied(true),
      () => {},
    );
  return { isCopied, copy };
}
