import { app, BrowserWindow } from 'electron';
import { shutdownAIEngine } from '../ai-engine';
import { letGo } from '../pages/close-guard';
import { getAutoUpdater } from '../services/updater';
import { terminateWorkerPool } from '../services/worker-pool';
import { within } from '../utils/within';
import { closeRingWindow, endActiveCallOnQuit } from './calls';
import { getMainWindow } from './session-windows';
import { stopPeriodicUpdateCheck } from './update-checks';

/** The last steps get this long; the call that is to be ended has 2 s of it. */
const PATIENCE_MS = 3000;

/**
 * Quits once more after an event called the quit off. The platform lets promises settle before it takes note of that, and
 * takes no other quit until then, so one that a promise asks for at once would be lost.
 */
const quitAgain = () => setImmediate(() => app.quit());

/** A quit first asks the main window's close guard; only when nothing is left that could refuse does it clean up. */
export function setupQuitting(): void {
  app.on('before-quit', (event) => {
    const window = getMainWindow();
    if (!window || window.isDestroyed()) return;
    event.preventDefault();
    void letGo(window).then((gone) => {
      if (gone) quitAgain();
    });
  });

  let state: 'running' | 'cleaning up' | 'clean' = 'running';
  app.on('will-quit', (event) => {
    if (state === 'clean') return;
    event.preventDefault();
    if (state === 'cleaning up') return;
    state = 'cleaning up';
    within(PATIENCE_MS, cleanUp())
      .catch((error) => console.warn('Not everything was ended properly:', error))
      .finally(() => {
        state = 'clean';
        quitAgain();
      });
  });

  // Signing out closes the last window and opens the next in one stretch: only afterwards can it be said that none is left.
  app.on('window-all-closed', () => setImmediate(quitWithoutWindows));
}

function quitWithoutWindows(): void {
  if (BrowserWindow.getAllWindows().length > 0) return;
  if (getAutoUpdater().isInstallingUpdate()) {
    console.log('⏩ Skipping quit - update is installing...');
  } else if (process.platform !== 'darwin') {
    app.quit();
  }
}

async function cleanUp(): Promise<void> {
  stopPeriodicUpdateCheck();
  closeRingWindow();
  await endActiveCallOnQuit();
  if (getAutoUpdater().isInstallingUpdate()) {
    console.log('⏩ Skipping cleanup - update is installing...');
    return;
  }
  await terminateWorkerPool();
  await shutdownAIEngine();
}
