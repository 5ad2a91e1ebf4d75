import { X } from 'lucide-react';
import { Dialog as Kit } from 'radix-ui';
import type { ComponentProps, FocusEvent, MouseEvent, ReactNode } from 'react';
import { isTypingIn, useLayer } from '../window/layers';
import { halfWrittenField } from '../window/written';
import { IconButton } from './Button';
import { cn } from './cn';
import { CONTAINED } from './floating';

export const BACKDROP = 'fixed inset-0 bg-black/50 transition-opacity duration-base starting:opacity-0';
export const DIALOG_PANEL =
  'relative w-full max-w-100 animate-rise rounded-xl bg-surface p-6 shadow-lg outline-none';

/** For a backdrop: whoever presses it by accident, and is asked whether to give up what they write, writes on after the question. */
export function keepFocus(event: MouseEvent<HTMLElement>): void {
  if (event.target === event.currentTarget) event.preventDefault();
}

type ContentProps = Omit<ComponentProps<typeof Kit.Content>, 'title'>;

/** What the dialog has led to, such as a chat, may be written in already. */
export function leaveFocusInField(event: Event): void {
  if (isTypingIn(document.activeElement)) event.preventDefault();
}

/** Whoever comes back to what is half-written goes on in its field, which is not always the first. */
function focusWritten(panel: HTMLElement): boolean {
  const field = halfWrittenField(panel);
  field?.focus();
  return field !== undefined;
}

/**
 * The kit leaves the focus to a field that takes it by itself, but does not listen yet when that happens. While it knows of no
 * focus in the panel, it takes it to the panel once anything there is removed, as a count below the field that somebody
 * leaves: the press on the next field would lead nowhere, and its words go on in the last.
 */
function focusWrittenInstead(panel: HTMLElement | null): void {
  if (!panel?.contains(document.activeElement)) return;
  focusWritten(panel);
  setTimeout(() => panel.dispatchEvent(new FocusEvent('focusin', { bubbles: true })));
}

/**
 * The kit selects the whole text of a field to which it gives the focus, and the next letter would replace it. What the field
 * selects by itself was selected before.
 */
function keepCaret({ target, currentTarget }: FocusEvent): void {
  if (!(target instanceof HTMLInputElement) || !currentTarget.contains(target)) return;
  const { selectionStart: start, selectionEnd: caret } = target;
  if (start !== caret) return;
  queueMicrotask(() => {
    // Somebody may have written there by now.
    if (target.selectionStart !== target.selectionEnd) target.setSelectionRange(caret, caret);
  });
}

interface DialogProps extends ContentProps {
  open: boolean;
  /**
   * Asked for by Escape, by a press beside the panel and by `DialogClose`; with `isLed` for anyone who is led to a field of the
   * page, as by a press on a notice: what they write next is not for the dialog, and what stands there is not given up.
   */
  onClose(isLed?: boolean): void;
  /** Closing it decides or asks something, so that it closes for nobody who is led elsewhere. */
  stays?: boolean;
}

/** Needs a `DialogTitle` inside, which is also its name. 400 px wide unless the classes say otherwise. */
export function Dialog({ open, onClose, stays = false, className, ...rest }: DialogProps) {
  useLayer(open, onClose, undefined, stays ? 'stays' : 'gives way');
  return (
    <Kit.Root open={open} onOpenChange={onClose}>
      <Kit.Portal>
        <Kit.Overlay
          onMouseDown={keepFocus}
          className={cn(BACKDROP, 'scroll-bare z-dialog grid grid-cols-1 place-items-center p-6')}
        >
          <Kit.Content
            aria-describedby={undefined}
            onFocus={keepCaret}
            ref={focusWrittenInstead}
            onOpenAutoFocus={(event) =>
              focusWritten(event.currentTarget as HTMLElement) && event.preventDefault()
            }
            onCloseAutoFocus={leaveFocusInField}
            {...CONTAINED}
            {...rest}
            className={cn(DIALOG_PANEL, className)}
          />
        </Kit.Overlay>
      </Kit.Portal>
    </Kit.Root>
  );
}

/** Opens a dialog that only shows something: a focus ring would lead the eye to the way out. */
export function focusPanel(event: Event): void {
  event.preventDefault();
  (event.currentTarget as HTMLElement).focus();
}

/** The `ref` of a text that scrolls inside a dialog: the Tab key, which stays in there, would pass it over. */
export function reachByKeyboard(text: HTMLElement | null): void {
  // A short text needs no stop.
  if (text && text.scrollHeight > text.clientHeight) text.tabIndex = 0;
}

export function DialogTitle({ className, ...rest }: ComponentProps<typeof Kit.Title>) {
  return <Kit.Title {...rest} className={cn('text-lg font-semibold wrap-anywhere', className)} />;
}

/** The one sentence below the title. */
export function DialogText({ className, ...rest }: ComponentProps<'p'>) {
  return <p {...rest} className={cn('mt-2 text-base text-quiet wrap-anywhere', className)} />;
}

/** The buttons: outlined ones first, then the action, named by its verb. */
export function DialogFooter({ className, ...rest }: ComponentProps<'div'>) {
  return <div {...rest} className={cn('mt-6 flex flex-wrap justify-end gap-2', className)} />;
}

/** Comes last inside a dialog, wherever it is placed: the first control takes the focus. */
export function DialogClose({ label = 'Close', className }: { label?: string; className?: string }) {
  return (
    <Kit.Close asChild>
      <IconButton label={label} className={className}>
        <X className="size-4.5" />
      </IconButton>
    </Kit.Close>
  );
}

interface SideDrawerProps extends ContentProps {
  open: boolean;
  onClose(): void;
  title: ReactNode;
}

/**
 * A panel that slides in over the right edge of the window; `w-panel-wide` makes it wider. What is taller scrolls by
 * itself.
 */
export function SideDrawer({ open, onClose, title, className, children, ...rest }: SideDrawerProps) {
  useLayer(open, onClose);
  return (
    <Kit.Root open={open} onOpenChange={onClose}>
      <Kit.Portal>
        <Kit.Overlay onMouseDown={keepFocus} className={cn(BACKDROP, 'z-drawer')} />
        <Kit.Content
          aria-describedby={undefined}
          {...CONTAINED}
          {...rest}
          className={cn(
            'fixed inset-y-0 right-0 z-drawer flex w-panel max-w-full flex-col bg-surface shadow-lg transition-transform duration-slow outline-none starting:translate-x-full',
            className,
          )}
        >
          <header className="flex h-head shrink-0 items-center justify-between gap-2 border-b border-line pr-3 pl-5">
            <Kit.Title className="truncate text-base font-semibold">{title}</Kit.Title>
            <DialogClose />
          </header>
          <div className="min-h-0 flex-1">{children}</div>
        </Kit.Content>
      </Kit.Portal>
    </Kit.Root>
  );
}
