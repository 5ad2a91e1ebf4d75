import { Popover as Kit } from 'radix-ui';
import type { ComponentProps, KeyboardEvent } from 'react';
import { flushSync } from 'react-dom';
import { DIALOGS, isTypingIn, leftField } from '../window/layers';
import { isWriting } from '../window/WriteOn';
import { cn } from './cn';
import { leaveFocusInField } from './Dialog';
import { CONTAINED, FLOATING, useOpenLayer } from './floating';

/** A panel that floats beside its trigger, or beside a `PopoverAnchor` where something else opens it. */
export function Popover({ open, onOpenChange, ...rest }: ComponentProps<typeof Kit.Root>) {
  return <Kit.Root {...rest} {...useOpenLayer({ open, onOpenChange })} />;
}

/** Takes the button that opens the popover as its child. */
export function PopoverTrigger(props: ComponentProps<typeof Kit.Trigger>) {
  return <Kit.Trigger asChild {...props} />;
}

/** What is typed on the button, as by whoever has come there by Tab, opens the list and leads to an entry. */
export function openByName({ nativeEvent, currentTarget: button }: KeyboardEvent<HTMLElement>): void {
  if (!isWriting(nativeEvent) || nativeEvent.key === ' ') return;
  flushSync(() => button.click());
  const list = document.activeElement;
  if (list !== button) list?.dispatchEvent(new KeyboardEvent('keydown', nativeEvent));
}

export function PopoverAnchor(props: ComponentProps<typeof Kit.Anchor>) {
  return <Kit.Anchor asChild {...props} />;
}

/** Stands before the content: a press beside that closes it and does nothing else, and whoever writes on can leave it. */
export const PopoverBackdrop = () => (
  <Kit.Portal>
    <div className="fixed inset-0 z-menu" />
  </Kit.Portal>
);

type FocusOutside = Parameters<NonNullable<ComponentProps<typeof Kit.Content>['onFocusOutside']>>[0];

/** Whoever is called away from a search by a dialog that comes over it, as of a call, goes on there. */
function stayForWriting(event: FocusOutside): void {
  const { target, relatedTarget } = event.detail.originalEvent;
  const dialog = (target as Element).closest(DIALOGS);
  // The end of a call follows its ringing, which has gone by then.
  const left = relatedTarget ?? leftField() ?? null;
  if (!dialog || !isTypingIn(left)) return;
  // What lies below the popover was there before it.
  if ((left as Element).compareDocumentPosition(dialog) & Node.DOCUMENT_POSITION_FOLLOWING)
    event.preventDefault();
}

export function PopoverContent({ className, ...rest }: ComponentProps<typeof Kit.Content>) {
  return (
    <Kit.Portal>
      <Kit.Content
        sideOffset={4}
        collisionPadding={8}
        onCloseAutoFocus={leaveFocusInField}
        onFocusOutside={stayForWriting}
        {...CONTAINED}
        {...rest}
        className={cn(FLOATING, 'p-1', className)}
      />
    </Kit.Portal>
  );
}

/** Makes a speech bubble of the popover, whose classes must let it show: `overflow-visible`. */
export function PopoverPointer() {
  return (
    <Kit.Arrow asChild width={13} height={13}>
      <span className="block size-[13px] -translate-y-1/2 rotate-45 bg-surface shadow-[1px_1px_0_rgb(0_0_0/0.07)]" />
    </Kit.Arrow>
  );
}
