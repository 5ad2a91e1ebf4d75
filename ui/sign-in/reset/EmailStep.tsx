import { EmailField } from '../fields';
import { ViewForm } from '../ViewForm';
import type { StepProps } from './fields';

export function EmailStep({ fields, onChange, busy, ...rest }: StepProps) {
  return (
    <ViewForm
      {...rest}
      title="Forgot Password"
      text="Enter your email to receive a reset code"
      busy={busy}
      submit={busy ? 'Sending...' : 'Send Reset Code'}
      ready={fields.email !== ''}
      back="Back to Sign In"
    >
      <EmailField
        value={fields.email}
        onChange={(event) => onChange({ email: event.target.value })}
        disabled={busy}
      />
    </ViewForm>
  );
}
