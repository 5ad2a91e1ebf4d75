/*
 * Asks for the mailed code when a handoff link meets a session on another device. One field holds
 * the whole code, and its filter keeps digits alone and cuts them to length, so `submit` has only
 * to check that the code is complete. A wrong code is answered in the form; any other refusal goes
 * up through `onRefused`.
 */
import { type FormEvent, useEffect, useRef, useState } from 'react';
import { Button, cn, DotSpinner, FilteredInput } from '../core/controls';
import type { ActiveSession } from '../core/session';
import { isolated } from '../core/text';
import { plainDigits } from '../core/text/plain-digits';
import { navigate } from '../core/window/navigation';
import { Card } from './Card';
import { ErrorBox, RING } from './fields';
import { errorCode } from './refusals';

/**
 * Sets the cut in the filter, the check in `submit` and the moment the button wakes up, so the
 * three agree. The texts name the number six on their own and would have to follow a change.
 */
const CODE_LENGTH = 6;

interface HandoffVerificationProps {
  activeSession?: ActiveSession;
  verify(otp: string): Promise<void>;
  /** The challenge is lost; only a wrong code may be typed again. */
  onRefused(message: string): void;
}

export function HandoffVerification({ activeSession, verify, onRefused }: HandoffVerificationProps) {
  // Holds what the filter lets through: a pasted "12 34-567" becomes "1234567" and is cut to
  // "123456".
  const [code, setCode] = useState('');
  const [error, setError] = useState('');
  const [verifying, setVerifying] = useState(false);
  const field = useRef<HTMLInputElement>(null);

  // The field is disabled while the code is checked, and a disabled field cannot hold the focus.
  // This gives it back after a refusal, and also sets it when the form opens.
  useEffect(() => {
    if (!verifying) field.current?.focus();
  }, [verifying]);

  async function submit(event: FormEvent): Promise<void> {
    event.preventDefault();
    // The form can be submitted by other means than the button, so an incomplete code is stopped
    // here too.
    if (code.length !== CODE_LENGTH) return;
    setError('');
    setVerifying(true);
    try {
      await verify(code);
    } catch (failure) {
      const { message } = failure as Error;
      // After a wrong code the digits stay in the field to be corrected. An empty message from the
      // server gets a text of its own.
      if (errorCode(failure) === 'OTP_INVALID') setError(message || 'Invalid verification code.');
      else onRefused(message);
    } finally {
      setVerifying(false);
    }
  }

  return (
    <Card className="w-90 max-w-[calc(100vw-32px)] p-8">
      <form className="flex min-h-0 flex-col" onSubmit={submit}>
        <h1 className="text-lg font-semibold">Verify this device</h1>
        <p className="mt-1 text-sm wrap-anywhere text-quiet">
          You're already signed in on{' '}
          <b className="font-semibold text-ink">{activeSession?.platform_label || 'another device'}</b>
          {activeSession?.device_name && ` (${isolated(activeSession.device_name)})`}. Enter the 6-digit code
          we just emailed you to log out the previous device and continue here.
        </p>
        <FilteredInput
          ref={field}
          aria-label="6-digit verification code"
          inputMode="numeric"
          autoComplete="one-time-code"
          value={code}
          filter={(text) => plainDigits(text).replace(/\D/g, '').slice(0, CODE_LENGTH)}
          onChange={setCode}
          disabled={verifying}
          className={cn(
            RING,
            'mt-5 h-12 text-center indent-[0.4em] text-xl font-medium tracking-[0.4em] tabular-nums',
          )}
        />
        <ErrorBox>{error}</ErrorBox>
        <Button type="submit" size="lg" className="mt-6" disabled={verifying || code.length < CODE_LENGTH}>
          {verifying ? <DotSpinner size="sm" className="text-current" /> : 'Verify and continue'}
        </Button>
        <Button
          variant="quiet"
          className="mt-3 -mb-3 self-center"
          disabled={verifying}
          onClick={() => navigate('/login', { replace: true })}
        >
          Back to login
        </Button>
      </form>
    </Card>
  );
}
