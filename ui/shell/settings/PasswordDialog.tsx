/*
 * Asks for the current password and twice for the new one, checks the new one here, and sends all
 * three. The fields are drawn from FIELDS; change runs inside submit, which takes the errors it
 * throws and gives them back through error and errorOf.
 */
import { useState } from 'react';
import { Button, Dialog, DialogFooter, DialogTitle, FieldError, Form } from '../../core/controls';
import { FieldFault, useSubmit } from '../../core/controls/use-submit';
import { changeProfile, useAuthContext } from '../../core/session';
import { toast } from '../../core/toast';
import { PasswordField, passwordProblem, renewSavedPassword } from '../../sign-in';

/**
 * The keys serve three times: as names in FIELDS, as the fields useSubmit may place an error at,
 * and as the names sent by changeProfile.
 */
const NOTHING_TYPED = { current_password: '', password: '', password_confirmation: '' };

const FIELDS = [
  { name: 'current_password', label: 'Current password', autoComplete: 'current-password' },
  { name: 'password', label: 'New password', autoComplete: 'new-password' },
  { name: 'password_confirmation', label: 'New password again', autoComplete: 'new-password' },
] as const;

export function PasswordDialog({ onClose }: { onClose(): void }) {
  const { employee } = useAuthContext();
  const [typed, setTyped] = useState(NOTHING_TYPED);
  const { submitting, error, errorOf, submit } = useSubmit(
    'Couldn’t change your password',
    Object.keys(typed),
  );

  async function change(): Promise<void> {
    const { password, password_confirmation: confirmation } = typed;
    // Compared with itself, the password cannot differ from its repetition, so a problem found
    // here concerns the new password alone and belongs at its field.
    const problem = passwordProblem({ password, confirmation: password });
    if (problem) throw new FieldFault('password', problem);
    // The same check with the real repetition: after the first has passed, what it still finds is
    // the difference, shown at the third field.
    const difference = passwordProblem({ password, confirmation });
    if (difference) throw new FieldFault('password_confirmation', difference);
    await changeProfile(typed);
    toast.success('Your password is changed');
    onClose();
    // The password is already changed at this point. A failure is only logged, since thrown on it
    // would reach submit and be told as a failed change.
    await renewSavedPassword(employee?.email ?? '', password).catch((failure) =>
      console.error('The remembered password could not be renewed:', failure),
    );
  }

  return (
    <Dialog open onClose={onClose}>
      <DialogTitle>Change password</DialogTitle>
      <Form onSubmit={() => void submit(change)}>
        <div className="mt-5 space-y-4">
          {FIELDS.map(({ name, ...field }) => (
            <PasswordField
              key={name}
              {...field}
              required
              error={errorOf(name)}
              value={typed[name]}
              onChange={(event) => setTyped({ ...typed, [name]: event.currentTarget.value })}
            />
          ))}
        </div>
        {error && <FieldError className="mt-4">{error}</FieldError>}
        <DialogFooter>
          <Button variant="outline" onClick={onClose}>
            Cancel
          </Button>
          <Button type="submit" working={submitting}>
            Change password
          </Button>
        </DialogFooter>
      </Form>
    </Dialog>
  );
}
