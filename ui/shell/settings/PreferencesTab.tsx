import { useState } from 'react';
import { Button } from '../../core/controls';
import { useAuthContext } from '../../core/session';
import { useSignOutQuestion } from '../use-sign-out-question';
import { PasswordDialog } from './PasswordDialog';
import { ProfileForm } from './ProfileForm';
import { Section } from './Section';
import { TimezoneChoice } from './TimezoneChoice';

export function PreferencesTab() {
  const { employee } = useAuthContext();
  const askToSignOut = useSignOutQuestion();
  const [isChangingPassword, setChangingPassword] = useState(false);
  return (
    <>
      <Section title="Profile" text="How colleagues see you.">
        <ProfileForm />
      </Section>
      <Section title="Time zone" text="Every date and time in Rivive is shown in it.">
        <TimezoneChoice />
      </Section>
      <Section title="Account" text={employee?.email}>
        <div className="flex gap-2">
          <Button variant="outline" onClick={() => setChangingPassword(true)}>
            Change password
          </Button>
          <Button variant="outline" onClick={askToSignOut}>
            Sign out
          </Button>
        </div>
        {isChangingPassword && <PasswordDialog onClose={() => setChangingPassword(false)} />}
      </Section>
    </>
  );
}
