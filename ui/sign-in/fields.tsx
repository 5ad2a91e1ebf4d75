import { CircleAlert, Eye, EyeOff } from 'lucide-react';
import { type ComponentProps, type ReactNode, useId, useState } from 'react';
import { Checked, cn, Input, Label } from '../core/controls';

/** The ring lies on the outline, as it does on the code boxes. */
export const RING = 'focus:outline-2 focus:-outline-offset-1 focus:outline-brand';

interface TextFieldProps extends ComponentProps<'input'> {
  label: string;
  /** What is wrong with it. */
  error?: string | false;
  /** Stands on the field's end. */
  children?: ReactNode;
}

export function TextField({ label, error, className, children, ...rest }: TextFieldProps) {
  const id = useId();
  return (
    <div className={className}>
      <Label htmlFor={id} className="leading-5">
        {label}
      </Label>
      <Checked error={error}>
        <div className="relative mt-1.5">
          <Input id={id} className={cn(RING, children && 'pr-11')} {...rest} />
          {children}
        </div>
      </Checked>
    </div>
  );
}

export const EmailField = (props: Omit<TextFieldProps, 'label'>) => (
  <TextField
    label="Email Address"
    type="email"
    required
    autoComplete="username"
    placeholder="name@company.com"
    {...props}
  />
);

interface PasswordFieldProps extends Omit<TextFieldProps, 'type'> {
  /** It is never shown: the person at the keyboard has not typed it. */
  isSecret?: boolean;
}

/** A password that its owner may look at. */
export function PasswordField({ disabled, isSecret = false, ...rest }: PasswordFieldProps) {
  const [wantsToSee, setShown] = useState(false);
  const shown = wantsToSee && !isSecret;
  const Glyph = shown ? EyeOff : Eye;
  return (
    <TextField {...rest} disabled={disabled} type={shown ? 'text' : 'password'}>
      <button
        type="button"
        tabIndex={-1}
        disabled={disabled || isSecret}
        onClick={() => setShown(!shown)}
        aria-label={shown ? 'Hide password' : 'Show password'}
        className="absolute top-1 right-1 grid size-8 place-items-center rounded-md text-faint transition-colors hover:text-ink disabled:text-mute"
      >
        <Glyph className="size-4.5" />
      </button>
    </TextField>
  );
}

/** What went wrong in a view, read out as soon as it stands there. Of a long text the part that fits is seen first. */
export function ErrorBox({ children }: { children: string }) {
  if (!children) return null;
  return (
    <div
      role="alert"
      className="mt-4 flex min-h-10 shrink items-start gap-2 overflow-y-auto rounded-md bg-danger-tint px-3 py-2.5 text-sm text-danger-ink"
    >
      <CircleAlert className="sticky top-0.5 mt-0.5" />
      <span className="min-w-0 wrap-anywhere">{children}</span>
    </div>
  );
}
