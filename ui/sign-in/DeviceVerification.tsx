/*
 * Asks for the mailed code that moves the session from another device to this one. The boxes hold
 * the code as a list of digits, `submit` joins them and passes them to `verify`, and
 * `afterRefusedCode` turns a failure into the next step. The form itself sends nothing and stores
 * nothing.
 */
import { useState } from 'react';
import { CodeBoxes, EMPTY_CODE } from '../core/controls';
import { isolated } from '../core/text';
import { afterRefusedCode, type DeviceChallenge } from './refusals';
import { ViewForm } from './ViewForm';

interface DeviceVerificationProps {
  challenge: DeviceChallenge;
  email: string;
  /** Takes the session over with the code, or fails with the server's refusal. */
  verify(otp: string): Promise<void>;
  /** Back to the sign-in form, with what is to be said there. */
  onBack(error?: string): void;
}

export function DeviceVerification({ challenge, email, verify, onBack }: DeviceVerificationProps) {
  // `expiresIn` counts seconds and is shown in whole minutes: 630 / 60 is 10.5, shown as 11. Zero
  // or nothing leaves the sentence out.
  const { activeSession, expiresIn } = challenge;
  const [code, setCode] = useState(EMPTY_CODE);
  const [error, setError] = useState('');
  const [verifying, setVerifying] = useState(false);
  const device = activeSession?.device_name ? ` (${isolated(activeSession.device_name)})` : '';

  async function submit(): Promise<void> {
    const otp = code.join('');
    // An empty box adds nothing to the joined text, so one gap among six boxes gives a length of 5
    // and is caught here.
    if (otp.length < code.length) {
      setError('Enter the 6-digit code from your email.');
      return;
    }
    setError('');
    setVerifying(true);
    try {
      await verify(otp);
    } catch (failure) {
      const refused = afterRefusedCode(failure);
      // A refusal that ends the challenge goes back to the sign-in form together with its message;
      // others are shown here.
      if (refused.next === 'sign-in') onBack(refused.error);
      else setError(refused.error);
      // Only a code that has to be typed again empties the boxes. After other failures the digits
      // stay for another try.
      if (refused.next === 'retype') setCode(EMPTY_CODE);
    } finally {
      setVerifying(false);
    }
  }

  return (
    <ViewForm
      title="Verify this device"
      text={
        <>
          <p>
            {`You're already signed in on ${activeSession?.platform_label || 'another device'}${device}. Enter the 6-digit code we just emailed to ${email} to log out the previous device and continue here.`}
          </p>
          {expiresIn ? <p>{`Code expires in ${Math.round(expiresIn / 60)} minutes.`}</p> : null}
        </>
      }
      error={error}
      busy={verifying}
      submit={verifying ? null : 'Verify and continue'}
      ready={!code.includes('')}
      onSubmit={submit}
      back="Back to login"
      onBack={() => onBack()}
    >
      <CodeBoxes label="Code" value={code} onChange={setCode} disabled={verifying} />
    </ViewForm>
  );
}
