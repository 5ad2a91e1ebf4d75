/*
 * Shows the email, password and remember fields and reports changes and submits to its owner,
 * keeping no copy of the values. Its refs serve the focus alone: once on mounting, and again when
 * an error arrives.
 */
import { useEffect, useRef } from 'react';
import { Button, Checkbox, Form } from '../core/controls';
import { EmailField, ErrorBox, PasswordField } from './fields';
import { HumanCheckNotice } from './HumanCheckNotice';
import type { SignInFields } from './use-sign-in-fields';

interface SignInFormProps {
  fields: SignInFields;
  /**
   * Passes only the field that changed, for example { remember: true }; the owner must merge it
   * with the rest.
   */
  onChange(change: Partial<SignInFields>): void;
  /**
   * An empty string stands for no error and moves no focus.
   */
  error: string;
  /**
   * Locks both fields, the checkbox and the submit button, whose label then reads 'Logging In...'.
   */
  disabled: boolean;
  onSubmit(): void;
  onForgotten(): void;
}

export function SignInForm({ fields, onChange, error, disabled, onSubmit, onForgotten }: SignInFormProps) {
  const email = useRef<HTMLInputElement>(null);
  const password = useRef<HTMLInputElement>(null);

  // Anyone who is remembered signs in with one key, everyone else begins to type.
  useEffect(() => email.current?.focus(), []);

  // The fields were disabled meanwhile and lost the focus; most often the password is to be typed again.
  useEffect(() => {
    // Reads the email from the input and not from the props, so that typing does not run the
    // effect again. With an email filled in, the focus goes to the password, without one to the
    // email; a cleared error leaves it where it is.
    if (error) (email.current?.value ? password : email).current?.focus();
  }, [error]);

  return (
    <Form className="mt-9 flex min-h-0 flex-col" onSubmit={onSubmit}>
      <EmailField
        ref={email}
        value={fields.email}
        onChange={(event) => onChange({ email: event.target.value })}
        disabled={disabled}
      />
      <PasswordField
        label="Password"
        className="mt-5"
        ref={password}
        required
        autoComplete="current-password"
        placeholder="Enter your password"
        value={fields.password}
        isSecret={fields.isFilled}
        onChange={(event) => onChange({ password: event.target.value })}
        disabled={disabled}
      />
      <div className="mt-4 flex items-center justify-between text-sm">
        <Checkbox
          checked={fields.remember}
          onChange={(event) => onChange({ remember: event.target.checked })}
          disabled={disabled}
        >
          Remember me
        </Checkbox>
        <button type="button" className="rounded-sm text-brand hover:underline" onClick={onForgotten}>
          Forgot Password?
        </button>
      </div>
      <Button type="submit" size="lg" className="mt-8 w-full" disabled={disabled}>
        {disabled ? 'Logging In...' : 'Login'}
      </Button>
      <HumanCheckNotice />
      <ErrorBox>{error}</ErrorBox>
    </Form>
  );
}
