import { Suspense, useEffect, useRef, useState } from 'react';
import { onDemand } from '../core/on-demand';
import { navigate } from '../core/window/navigation';
import { HandoffWait } from './HandoffWait';
import { type HandoffLink, readHandoffLink } from './handoff-link';

const HandoffSignIn = onDemand(async () => (await import('./HandoffSignIn')).HandoffSignIn);

/** Where links from outside land that bring a sign-in. Anyone who is signed in here stays so until the link is accepted. */
export function AuthHandoffPage() {
  const [link, setLink] = useState<HandoffLink>();
  const started = useRef(false);

  useEffect(() => {
    if (started.current) return;
    started.current = true;
    const given = readHandoffLink(window.location.hash);
    if (!given) {
      console.log('[AuthHandoff] No token in URL hash');
      navigate('/login', { replace: true });
      return;
    }
    if (given.kind === 'code') console.log('[AuthHandoff] Email-code sign-in handoff received');
    else console.log('[AuthHandoff] Token received for employee', given.employeeId, given.email);
    // What signs in must not stay in the address or the history.
    navigate('/auth/handoff', { replace: true });
    setLink(given);
  }, []);

  return (
    <Suspense fallback={<HandoffWait />}>{link ? <HandoffSignIn link={link} /> : <HandoffWait />}</Suspense>
  );
}
