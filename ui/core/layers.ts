import { useEffect, useEffectEvent } from 'react';

/** The closing operations of all that lies on top of the page, the topmost last. */
const layers: { close(): void }[] = [];

/**
 * Enters something that opens on top of the page: dialogs, drawers, menus and panels that cover the content, and also
 * a field that Escape should leave. Returns the operation that takes it out again.
 */
export function openLayer(close: () => void): () => void {
  const layer = { close };
  layers.push(layer);
  return () => {
    const at = layers.indexOf(layer);
    if (at !== -1) layers.splice(at, 1);
  };
}

/** `openLayer` for a component: entered for as long as `open` is true. */
export function useLayer(open: boolean, close: () => void): void {
  const closeNow = useEffectEvent(close);
  useEffect(() => (open ? openLayer(() => closeNow()) : undefined), [open]);
}

/** The keys of a screen act only while this is false. */
export function isAnythingOpen(): boolean {
  return layers.length > 0;
}

// Escape belongs to the topmost layer alone: neither the layers below nor a key of the screen may see it as well.
// An open list of choices is the browser's own and closes by itself.
window.addEventListener(
  'keydown',
  (event) => {
    const top = layers.at(-1);
    if (event.key !== 'Escape' || event.isComposing || !top) return;
    if (event.target instanceof Element && event.target.closest('select:open')) return;
    event.stopImmediatePropagation();
    event.preventDefault();
    if (!event.repeat) top.close();
  },
  { capture: true },
);
