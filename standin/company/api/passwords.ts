/*
 * Lets somebody who has forgotten their password choose a new one by a mailed code. The first
 * endpoint stores a code under the person's address in records.resetCodes and puts the mail into
 * records.mails; the second needs that entry, and removes it once the code has been used.
 * checkNewPassword holds the rules for a new password and is exported for other ways of changing
 * one.
 */
import { type Context, type Endpoints, invalid, texts } from '../server/endpoints';
import { minutesAfter } from '../time';
import { newCode, signOut } from './sign-in';

const CODE_MINUTES = 10;

/** Refuses a new password that is too simple or not confirmed. */
export function checkNewPassword(password: string, confirmation: string): void {
  // Faults are gathered, not thrown one by one, so the answer names them together: “abc” confirmed
  // as “abd” breaks all three rules.
  const faults: string[] = [];
  if (password.length < 8) faults.push('The password must be at least 8 characters.');
  if (!/[a-z]/i.test(password) || !/\d/.test(password))
    faults.push('The password must contain letters and numbers.');
  if (password !== confirmation) faults.push('The password confirmation does not match.');
  if (faults.length) throw invalid({ password: faults });
}

export const passwords: Endpoints<Context> = {
  'POST /forgot-password': ({ records, now, body }) => {
    const { email } = texts(body, 'email');
    // Only the typed address is trimmed and put in lower case, so stored addresses have to be in
    // lower case to be found.
    const person = records.people.find((candidate) => candidate.email === email.trim().toLowerCase());
    if (!person) throw invalid({ email: ['We can’t find an account with that email address.'] });
    const code = newCode();
    // There is one entry for each address, so asking again replaces the earlier code and starts
    // the ten minutes anew.
    records.resetCodes.set(person.email, { code, expires: minutesAfter(now, CODE_MINUTES) });
    const text = `${code} is your code to choose a new password. It is valid for ${CODE_MINUTES} minutes.`;
    records.mails.push({ to: person.email, subject: 'Reset your password', text, at: now });
    return { success: true, message: 'A 6-digit code has been sent to your email.' };
  },

  'POST /reset-password': ({ records, now, body }) => {
    const given = texts(body, 'email', 'otp', 'password', 'password_confirmation');
    // Comes before the code is looked at, so a password that is refused does not use up the code.
    checkNewPassword(given.password, given.password_confirmation);
    const email = given.email.trim().toLowerCase();
    const person = records.people.find((candidate) => candidate.email === email);
    const reset = records.resetCodes.get(email);
    // A missing entry already fails the comparison of codes, so expires is read only if there is
    // one. A code asked for at 12:00 is refused from 12:10 on, that moment included.
    if (!person || reset?.code !== given.otp || reset.expires <= now)
      throw invalid({ otp: ['The code is incorrect or has expired.'] });
    records.resetCodes.delete(email);
    person.password = given.password;
    signOut(records, person.id);
    return { success: true, message: 'Your password has been reset.' };
  },
};
