import { useEffect, useState } from 'react';

/** Puts a text on the clipboard. `toHtml` adds how it looks. */
export function copyText(text: string, toHtml?: (text: string) => string): Promise<void> {
  // Some browsers write plain texts only.
  if (!toHtml || typeof ClipboardItem === 'undefined') return navigator.clipboard.writeText(text);
  const forms = { 'text/plain': text, 'text/html': toHtml(text) };
  const blobs = Object.entries(forms).map(([type, form]) => [type, new Blob([form], { type })]);
  return navigator.clipboard.write([new ClipboardItem(Object.fromEntries(blobs))]);
}

/** Copies a text, and tells for a moment that it is there. */
export function useCopy(text: string, shownForMs = 1500, toHtml?: (text: string) => string) {
  const [isCopied, setCopied] = useState(false);
  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(setCopied, shownForMs, false);
    return () => clearTimeout(timer);
  }, [isCopied, shownForMs]);
  const copy = () =>
    copyText(text, toHtml).then(
      () => setCopied(true),
      () => {},
    );
  return { isCopied, copy };
}
