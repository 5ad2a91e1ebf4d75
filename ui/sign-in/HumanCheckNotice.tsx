import type { ReactNode } from 'react';
import { isRecaptchaEnabled } from './human-check';

const Terms = ({ href, children }: { href: string; children: ReactNode }) => (
  <a href={href} target="_blank" rel="noopener noreferrer" className="underline hover:text-ink">
    {children}
  </a>
);

/** The human check's maker asks for these words wherever its badge is not seen. */
export function HumanCheckNotice() {
  if (!isRecaptchaEnabled()) return null;
  return (
    <p className="mt-4 text-xs text-faint">
      This site is protected by reCAPTCHA and the Google{' '}
      <Terms href="https://policies.google.com/privacy">Privacy Policy</Terms> and{' '}
      <Terms href="https://policies.google.com/terms">Terms of Service</Terms> apply.
    </p>
  );
}
