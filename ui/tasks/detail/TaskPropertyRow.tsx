/*
 * Gives the property rows and the panel's sections their common look. A row is a button only where
 * its value can be changed.
 */
import type { ComponentProps, ReactNode } from 'react';
import { cn } from '../../core/controls';

interface TaskPropertyRowProps extends ComponentProps<'button'> {
  canEdit: boolean;
}

/** A property of a task; where it can be changed, the button of its picker. */
export function TaskPropertyRow({ canEdit, title, children, ...button }: TaskPropertyRowProps) {
  const look = 'flex min-h-8.5 w-full flex-wrap items-center gap-2.5 rounded-md px-2 text-left text-sm';
  // Title and handlers are dropped here, so a row that is only read cannot be pressed or focused.
  if (!canEdit) return <div className={look}>{children}</div>;
  // The picker's props come before title and className, which they therefore cannot replace.
  return (
    <button
      type="button"
      {...button}
      title={title}
      className={cn(look, 'ring-inside transition-colors hover:bg-hover aria-expanded:bg-brand-tint')}
    >
      {children}
    </button>
  );
}

interface TaskPanelSectionProps {
  title: string;
  children: ReactNode;
}

export function TaskPanelSection({ title, children }: TaskPanelSectionProps) {
  return (
    <section className="border-t border-line p-2">
      <h3 className="px-2 pt-1 pb-0.5 text-xs text-faint">{title}</h3>
      {children}
    </section>
  );
}
