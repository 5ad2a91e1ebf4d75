import { CircleCheck } from 'lucide-react';
import { useState } from 'react';
import { Button, EMPTY_CODE } from '../../core/controls';
import { apiErrorText } from '../../core/request';
import { forgotPasswordApi, resetPasswordApi } from '../../core/session';
import { CodeStep } from './CodeStep';
import { EmailStep } from './EmailStep';
import { codeProblem, NOTHING_TYPED, type ResetFields, resetProblem } from './fields';
import { NewPasswordStep } from './NewPasswordStep';

type Step = { name: 'email' } | { name: 'otp'; notice: string } | { name: 'newpass' } | { name: 'success' };

const focus = (element: HTMLElement | null) => element?.focus();

/** The way to a new password: an address, the code that was mailed there, the password itself. */
export function PasswordReset({ address, onBack }: { address: string; onBack(): void }) {
  const [step, setStep] = useState<Step>({ name: 'email' });
  const [fields, setFields] = useState({ ...NOTHING_TYPED, email: address });
  const [error, setError] = useState('');
  const [busy, setBusy] = useState(false);

  const onChange = (change: Partial<ResetFields>) => setFields((typed) => ({ ...typed, ...change }));

  function go(next: Step): void {
    setError('');
    setStep(next);
  }

  async function request(work: () => Promise<unknown>, otherwise: string): Promise<void> {
    setError('');
    setBusy(true);
    try {
      await work();
    } catch (failure) {
      setError(apiErrorText(failure, otherwise));
    } finally {
      setBusy(false);
    }
  }

  const sendCode = () =>
    request(async () => {
      await forgotPasswordApi(fields.email);
      onChange({ code: EMPTY_CODE });
      go({ name: 'otp', notice: 'A 6-digit code has been sent to your email.' });
    }, 'Failed to send reset code.');

  /** The server checks the code together with the new password. */
  function takeCode(): void {
    const problem = codeProblem(fields);
    if (problem) setError(problem);
    else go({ name: 'newpass' });
  }

  async function reset(): Promise<void> {
    const problem = resetProblem(fields);
    if (problem) {
      setError(problem);
      return;
    }
    await request(async () => {
      const { email, code, password, confirmation } = fields;
      await resetPasswordApi({
        email,
        otp: code.join(''),
        password,
        password_confirmation: confirmation,
      });
      go({ name: 'success' });
    }, 'Failed to reset password.');
  }

  const shared = { fields, onChange, error, busy };
  switch (step.name) {
    case 'email':
      return <EmailStep {...shared} onSubmit={sendCode} onBack={onBack} />;
    case 'otp':
      return (
        <CodeStep {...shared} notice={step.notice} onSubmit={takeCode} onBack={() => go({ name: 'email' })} />
      );
    case 'newpass':
      return <NewPasswordStep {...shared} onSubmit={reset} onBack={() => go({ name: 'otp', notice: '' })} />;
    case 'success':
      return (
        <div className="mt-7 flex flex-col">
          <CircleCheck className="size-8 text-status-done" />
          <h1 className="mt-3 text-lg font-semibold">Password Reset Successful</h1>
          <p className="mt-1 text-sm text-quiet">
            Your password has been reset. You can now sign in with your new password.
          </p>
          <Button ref={focus} size="lg" className="mt-6 w-full" onClick={onBack}>
            Back to Sign In
          </Button>
        </div>
      );
  }
}
