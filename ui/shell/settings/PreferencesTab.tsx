/*
 * Puts the employee's own settings on one page: profile, time zone and account. The sections do
 * not depend on one another; the only state held here is whether the password dialog is open.
 */
import { useState } from 'react';
import { Button, SettingsSection } from '../../core/controls';
import { useAuthContext } from '../../core/session';
import { useSignOutQuestion } from '../use-sign-out-question';
import { PasswordDialog } from './PasswordDialog';
import { ProfileForm } from './ProfileForm';
import { TimezoneChoice } from './TimezoneChoice';

export function PreferencesTab() {
  const { employee } = useAuthContext();
  const askToSignOut = useSignOutQuestion();
  // The dialog is mounted only while this is true, so closing it discards the typed passwords and
  // each opening starts with empty fields.
  const [isChangingPassword, setChangingPassword] = useState(false);
  return (
    <>
      <SettingsSection title="Profile" text="How colleagues see you.">
        <ProfileForm />
      </SettingsSection>
      <SettingsSection title="Time zone" text="Every date and time in Rivive is shown in it.">
        <TimezoneChoice />
      </SettingsSection>
      <SettingsSection title="Account" text={employee?.email}>
        <div className="flex gap-2">
          <Button variant="outline" onClick={() => setChangingPassword(true)}>
            Change password
          </Button>
          <Button variant="outline" onClick={askToSignOut}>
            Sign out
          </Button>
        </div>
        {isChangingPassword && <PasswordDialog onClose={() => setChangingPassword(false)} />}
      </SettingsSection>
    </>
  );
}
