/*
 * Wraps the alert dialog of Radix in the looks and focus handling it shares with Dialog. The root
 * passes its open state through useOpenLayer, and the action and cancel buttons close the dialog
 * by way of that root, so the Radix parts have to stand inside an AlertDialog.
 */
import { AlertDialog as Kit } from 'radix-ui';
import type { ComponentProps } from 'react';
import { Button } from './Button';
import { cn } from './cn';
import { BACKDROP, DIALOG_PANEL, keepFocus, leaveFocusInField } from './Dialog';
import { CONTAINED, useOpenLayer } from './floating';

/** A question that has to be answered before anything else can be done. */
export function AlertDialog({ open, onOpenChange, ...rest }: ComponentProps<typeof Kit.Root>) {
  return <Kit.Root {...rest} {...useOpenLayer({ open, onOpenChange })} />;
}

export function AlertDialogContent({ className, ...rest }: ComponentProps<typeof Kit.Content>) {
  // The panel is a child of the overlay, not its sibling, so the overlay's grid centres it.
  // CONTAINED and the close handler come before the caller's props, which can thus replace them.
  return (
    <Kit.Portal>
      <Kit.Overlay
        onMouseDown={keepFocus}
        className={cn(BACKDROP, 'scroll-bare z-dialog grid place-items-center p-6')}
      >
        <Kit.Content
          onCloseAutoFocus={leaveFocusInField}
          {...CONTAINED}
          {...rest}
          className={cn(DIALOG_PANEL, className)}
        />
      </Kit.Overlay>
    </Kit.Portal>
  );
}

export function AlertDialogHeader({ className, ...rest }: ComponentProps<'div'>) {
  return <div {...rest} className={cn('flex flex-col gap-2 text-center sm:text-left', className)} />;
}

export function AlertDialogFooter({ className, ...rest }: ComponentProps<'div'>) {
  // Narrow windows stack the buttons in reverse, so an action written after cancel stands above
  // it.
  return (
    <div
      {...rest}
      className={cn('mt-6 flex flex-col-reverse sm:flex-row sm:flex-wrap sm:justify-end sm:gap-2', className)}
    />
  );
}

export function AlertDialogTitle({ className, ...rest }: ComponentProps<typeof Kit.Title>) {
  return <Kit.Title {...rest} className={cn('text-lg font-semibold wrap-anywhere', className)} />;
}

export function AlertDialogDescription({ className, ...rest }: ComponentProps<typeof Kit.Description>) {
  return <Kit.Description {...rest} className={cn('text-base text-quiet wrap-anywhere', className)} />;
}

type ButtonProps = ComponentProps<typeof Button>;

/** Closes the dialog after its handler. */
export function AlertDialogAction(props: ButtonProps) {
  // The merged click runs the button's own handler first, and a preventDefault in it keeps the
  // dialog open. While working is set, Button swaps in its refusal, so the closing handler does
  // not run either.
  return (
    <Kit.Action asChild>
      <Button {...props} />
    </Kit.Action>
  );
}

export function AlertDialogCancel({ className, ...rest }: ButtonProps) {
  return (
    <Kit.Cancel asChild>
      <Button variant="outline" {...rest} className={cn('max-sm:mt-2', className)} />
    </Kit.Cancel>
  );
}
