/*
 * One keydown listener on the window flips a single open flag, and while it is set the diagnostic
 * panel, whose code is imported on demand, is drawn.
 */
import { Suspense, useEffect, useState } from 'react';
import { onDemand } from '../../core/on-demand';

const NotificationDiagnosticPanel = onDemand(
  async () => (await import('./NotificationDiagnosticPanel')).NotificationDiagnosticPanel,
);

/** Ctrl or Cmd with Shift and D shows why notices come, or do not. */
export function DiagnosticPanelToggle() {
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    const pressed = (event: KeyboardEvent) => {
      if (event.code !== 'KeyD' || !event.shiftKey || !(event.ctrlKey || event.metaKey)) return;
      event.preventDefault();
      // A held key sends repeats: they are still kept from the browser, but must not flip the
      // panel.
      if (!event.repeat) setOpen((wasOpen) => !wasOpen);
    };
    window.addEventListener('keydown', pressed);
    return () => window.removeEventListener('keydown', pressed);
  }, []);
  return <Suspense>{isOpen && <NotificationDiagnosticPanel onClose={() => setOpen(false)} />}</Suspense>;
}
