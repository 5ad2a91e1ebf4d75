import { type RefObject, type SyntheticEvent, useState } from 'react';
import { useLayer } from '../window/layers';

export interface OpenProps {
  /** Left out, the control itself keeps whether it is open. */
  open?: boolean;
  onOpenChange?(open: boolean): void;
}

/** The open state of a kit's root, entered in the order of layers. */
export function useOpenLayer(
  { open, onOpenChange }: OpenProps,
  opener?: RefObject<HTMLElement | null>,
): Required<OpenProps> {
  const [own, setOwn] = useState(false);
  const isOpen = open ?? own;
  const change = (next: boolean) => {
    setOwn(next);
    onOpenChange?.(next);
  };
  useLayer(isOpen, () => change(false), opener, 'gives way');
  return { open: isOpen, onOpenChange: change };
}

/** React passes events on to the row or card in whose code a layer stands, although it lies elsewhere on the page. */
export const CONTAINED = { onClick: (event: SyntheticEvent) => event.stopPropagation() };

/** Menus and popovers. */
export const FLOATING =
  'z-menu max-h-(--radix-popper-available-height) max-w-(--radix-popper-available-width) animate-rise overflow-y-auto rounded-lg bg-surface shadow-md outline-none';

/** The look of a tooltip. */
export const TOOLTIP =
  'inline-flex min-h-7 max-w-72 items-center gap-2 rounded-md bg-ink px-2.5 py-1 text-xs text-white';
