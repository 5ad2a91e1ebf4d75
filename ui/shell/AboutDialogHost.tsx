/*
 * Waits for the desktop bridge to report that the dialog is wanted; where there is no bridge,
 * nothing subscribes and nothing is shown.
 */
import { Suspense, useEffect, useState } from 'react';
import { desktop } from '../core/desktop';
import { onDemand } from '../core/on-demand';

const AboutDialog = onDemand(async () => (await import('./AboutDialog')).AboutDialog);

/** Opens the About dialog when the application menu asks for it. */
export function AboutDialogHost() {
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    desktop()?.app.onShowAbout(() => {
      console.log('📬 [APP] Received show-about event');
      setOpen(true);
    });
  }, []);
  // Closing unmounts the dialog, so its own state starts afresh at the next opening.
  return <Suspense>{isOpen && <AboutDialog isOpen onClose={() => setOpen(false)} />}</Suspense>;
}
