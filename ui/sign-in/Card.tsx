import type { ReactNode } from 'react';
import { cn, DotSpinner, Wordmark } from '../core/controls';

/**
 * The one card of every screen that comes before the session. It fits the sign-in window, whose title bar leaves some
 * 610 of its 650 px: where texts are too long for that, what can scroll inside the card gives way.
 */
export function Card({ className, children }: { className?: string; children: ReactNode }) {
  return (
    <div className="grid min-h-dvh place-items-center bg-ground px-6 py-4">
      <main
        className={cn(
          'relative flex max-h-[max(540px,100dvh-32px)] w-full max-w-100 flex-col rounded-xl border border-line bg-surface px-9 pt-11 pb-10 [@media(height<640px)]:py-8',
          className,
        )}
      >
        {children}
      </main>
    </div>
  );
}

/** The card under the name of the house. */
export function SignInCard({ signingIn = false, children }: { signingIn?: boolean; children: ReactNode }) {
  return (
    <Card>
      <div
        className={cn('flex min-h-0 flex-col transition-opacity duration-slow', signingIn && 'opacity-0')}
        inert={signingIn}
      >
        <Wordmark className="h-7.5 self-start" />
        <p className="mt-3 text-base text-quiet">Transform Your Workforce with AI</p>
        {children}
      </div>
      {signingIn && (
        <div
          role="status"
          className="absolute inset-0 flex animate-rise flex-col items-center justify-center gap-5 text-sm text-quiet"
        >
          <DotSpinner size="lg" />
          Signing you in...
        </div>
      )}
    </Card>
  );
}
