import { useEffect, useState } from 'react';
import { isRemembered, useSavedCredentials } from './remembered';

export interface SignInFields {
  email: string;
  password: string;
  remember: boolean;
  /** The password is the remembered one, which nobody may look at. */
  isFilled: boolean;
}

const isSame = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();

/** What somebody has put into a text, in place of a part of it or all. */
function typedInto(before: string, after: string): string {
  const most = Math.min(before.length, after.length);
  let start = 0;
  while (start < most && before[start] === after[start]) start++;
  let end = 0;
  while (end < most - start && before.at(-1 - end) === after.at(-1 - end)) end++;
  return after.slice(start, after.length - end);
}

/**
 * The sign-in form, filled for the employee who is remembered. On a shared computer the next one may be somebody else: a
 * change takes the remembered password away as a whole, and another address the tick in "Remember me" that they have not set.
 */
export function useSignInFields() {
  const saved = useSavedCredentials();
  const [typed, setTyped] = useState({ email: '', password: '', isFilled: false });
  const [choice, setChoice] = useState<boolean>();

  useEffect(() => {
    if (!saved.isLoaded || !isRemembered()) return;
    const { email, password } = saved;
    // Anyone who types already may be somebody else, who must not be signed in under the remembered name.
    setTyped((before) =>
      before.email || before.password ? before : { email, password, isFilled: password !== '' },
    );
  }, [saved]);

  const isOther = saved.email !== '' && typed.email !== '' && !isSame(typed.email, saved.email);
  const fields: SignInFields = { ...typed, remember: choice ?? (isRemembered() && !isOther) };

  function change({ remember, email, password }: Partial<SignInFields>): void {
    if (remember !== undefined) setChoice(remember);
    if (email !== undefined)
      setTyped({ email, password: typed.isFilled ? '' : typed.password, isFilled: false });
    if (password !== undefined)
      setTyped({
        ...typed,
        password: typed.isFilled ? typedInto(typed.password, password) : password,
        isFilled: false,
      });
  }
  return [fields, change] as const;
}
