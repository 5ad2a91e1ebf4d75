import type { ReactNode } from 'react';
import { Dialog, DialogClose, DialogTitle, Form } from '../../core/controls';

interface MeetingDialogProps {
  title: ReactNode;
  text: ReactNode;
  /** While something is sent it stays open. */
  isBusy: boolean;
  /** `isLed` as in `Dialog`: what was written waits for the next opening. */
  onClose(isLed?: boolean): void;
  onSubmit(): void;
  /** The buttons. */
  footer: ReactNode;
  children: ReactNode;
}

/** A form about one meeting: head and buttons stay where they are when its fields scroll. */
export function MeetingDialog({
  title,
  text,
  isBusy,
  onClose,
  onSubmit,
  footer,
  children,
}: MeetingDialogProps) {
  return (
    <Dialog open onClose={(isLed) => (isLed || !isBusy) && onClose(isLed)} className="max-w-125 p-0">
      <Form onSubmit={onSubmit} className="flex max-h-[calc(100dvh-48px)] flex-col">
        <header className="flex shrink-0 items-start px-6 pt-5 pb-4">
          <div className="mr-auto">
            <DialogTitle className="flex items-center gap-2.5">{title}</DialogTitle>
            <p className="text-sm text-faint">{text}</p>
          </div>
        </header>
        <div className="scroll-bare min-h-0 flex-1 space-y-4 px-6 pt-0.5 pb-5">{children}</div>
        <footer className="flex shrink-0 justify-end gap-2 border-t border-line px-6 py-4">{footer}</footer>
      </Form>
      <DialogClose className="absolute top-4 right-4" />
    </Dialog>
  );
}
