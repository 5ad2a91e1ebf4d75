/*
 * Fills the screen with a spinner and a status line, which screen readers announce as it changes.
 */
import { DotSpinner } from '../core/controls';

export function HandoffWait({ status = 'Signing you in…' }: { status?: string }) {
  return (
    <div
      role="status"
      className="flex min-h-dvh flex-col items-center justify-center gap-5 bg-ground text-sm text-quiet"
    >
      <DotSpinner size="lg" />
      {status}
    </div>
  );
}
