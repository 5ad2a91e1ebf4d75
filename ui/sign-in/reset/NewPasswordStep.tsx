import { PasswordField, TextField } from '../fields';
import { ViewForm } from '../ViewForm';
import type { StepProps } from './fields';

export function NewPasswordStep({ fields, onChange, busy, ...rest }: StepProps) {
  return (
    <ViewForm
      {...rest}
      title="Create New Password"
      text="Enter your new password below"
      busy={busy}
      submit={busy ? 'Resetting...' : 'Reset Password'}
      ready={fields.password !== '' && fields.confirmation !== ''}
      back="Back"
    >
      <PasswordField
        label="New Password"
        required
        autoComplete="new-password"
        placeholder="Min 8 characters, letters & numbers"
        value={fields.password}
        onChange={(event) => onChange({ password: event.target.value })}
        disabled={busy}
      />
      <TextField
        label="Confirm Password"
        type="password"
        required
        autoComplete="new-password"
        placeholder="Re-enter your new password"
        value={fields.confirmation}
        onChange={(event) => onChange({ confirmation: event.target.value })}
        disabled={busy}
      />
    </ViewForm>
  );
}
