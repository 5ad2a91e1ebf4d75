import type { ReactNode } from 'react';
import { cn, DialogText, DialogTitle } from '../../../core/controls';

interface DialogHeadProps {
  icon: ReactNode;
  title: string;
  text?: ReactNode;
  /** What the dialog does cannot be taken back. */
  danger?: boolean;
  /** Keeps the upper right corner free for the way out. */
  className?: string;
}

export const DialogHead = ({ icon, title, text, danger, className }: DialogHeadProps) => (
  <header className={cn('flex gap-3.5', className)}>
    <span
      className={cn(
        'grid size-9 shrink-0 place-items-center rounded-full',
        danger ? 'bg-danger-tint text-danger-ink' : 'bg-ground text-quiet',
      )}
    >
      {icon}
    </span>
    <div className="min-w-0 flex-1">
      <DialogTitle>{title}</DialogTitle>
      {text && <DialogText className="mt-0.5">{text}</DialogText>}
    </div>
  </header>
);
