/*
 * Opens a menu on the element it wraps, with the panel, the rows and the key handling that it
 * takes from the ordinary menu.
 */
import { ContextMenu as Kit } from 'radix-ui';
import type { ReactElement, ReactNode } from 'react';
import { CONTAINED, type OpenProps, useOpenLayer } from './floating';
import { ItemOfMenu, PANEL, pressRowOfKey } from './Menu';

interface ContextMenuProps extends OpenProps {
  menu: ReactNode;
  /** The one element that answers to the secondary button and to the menu key. */
  children: ReactElement;
}

export function ContextMenu({ menu, children, open, onOpenChange }: ContextMenuProps) {
  // `asChild` adds no element of its own: the child gets the trigger's handlers and ref, and has
  // to pass them on.
  return (
    <Kit.Root modal={false} {...useOpenLayer({ open, onOpenChange })}>
      <Kit.Trigger asChild>{children}</Kit.Trigger>
      <Kit.Portal>
        <Kit.Content loop collisionPadding={8} {...CONTAINED} onKeyDown={pressRowOfKey} className={PANEL}>
          <ItemOfMenu value={Kit.Item}>{menu}</ItemOfMenu>
        </Kit.Content>
      </Kit.Portal>
    </Kit.Root>
  );
}
