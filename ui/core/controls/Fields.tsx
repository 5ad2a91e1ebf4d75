import { ChevronDown } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';
import { cn } from './cn';
import { Checked, useProblem } from './Form';

export const FIELD =
  'w-full rounded-md border border-edge bg-surface transition-colors hover:border-edge-hover';
export const DENSE =
  'h-8 px-2.5 text-sm focus:border-brand focus:outline-2 focus:-outline-offset-1 focus:outline-brand disabled:border-line disabled:bg-sunken disabled:text-mute aria-invalid:border-danger';

interface InputProps extends ComponentProps<'input'> {
  /** 32 px high, for fields that stand among other controls. */
  dense?: boolean;
}

export function Input({ dense = false, className, value, ...rest }: InputProps) {
  return (
    <input
      {...useProblem()}
      {...rest}
      // The browser would leave out the breaks between lines, and join the words around them.
      value={typeof value === 'string' ? value.replace(/\r?\n/g, ' ') : value}
      className={cn(
        FIELD,
        dense
          ? DENSE
          : 'h-10 px-3 py-2 text-base focus:border-brand disabled:cursor-not-allowed disabled:opacity-50 aria-invalid:border-danger',
        className,
      )}
    />
  );
}

/** Pales with the control that it holds or that stands right beside it. */
export function Label({ className, ...rest }: ComponentProps<'label'>) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the caller names the control or puts it inside
    <label
      {...rest}
      className={cn(
        'block text-sm leading-none font-medium select-none has-[:disabled,+:disabled]:cursor-not-allowed has-[:disabled,+:disabled]:opacity-70 peer-disabled:cursor-not-allowed peer-disabled:opacity-70',
        className,
      )}
    />
  );
}

/** What a field is called. The star behind the name of one that cannot stay empty has one colour everywhere. */
export function FieldName({ children }: { children: string }) {
  if (!children.endsWith('*')) return children;
  return (
    <>
      {children.slice(0, -1)}
      <span className="text-danger-ink">*</span>
    </>
  );
}

interface FieldProps {
  label: string;
  error?: ReactNode;
  className?: string;
  children: ReactNode;
}

/** A control with its name above and what is wrong with it below. */
export function Field({ label, error, className, children }: FieldProps) {
  return (
    <div className={className}>
      <Checked error={error}>
        {/* biome-ignore lint/a11y/noLabelWithoutControl: the control is the child */}
        <label className="block">
          <span className="mb-1.5 block text-sm font-medium">
            <FieldName>{label}</FieldName>
          </span>
          {children}
        </label>
      </Checked>
    </div>
  );
}

/** The browser's own choice, with `option` elements inside. The attributes go to it, the classes to the whole. */
export function Select({ className, ...rest }: ComponentProps<'select'>) {
  return (
    <span className={cn('relative block', className)}>
      <select {...useProblem()} {...rest} className={cn(FIELD, DENSE, 'pr-8')} />
      <ChevronDown className="pointer-events-none absolute top-2.25 right-2.5 size-3.5 text-faint" />
    </span>
  );
}
