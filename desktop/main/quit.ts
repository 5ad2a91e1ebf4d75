import { app, BrowserWindow } from 'electron';
import { closeIfAllowed } from '../pages/close-guard';
import { getAutoUpdater } from '../services/updater';
import { terminateWorkerPool } from '../services/worker-pool';
import { within } from '../utils/within';
import { shutdownAIEngine } from './ai-engine';
import { closeRingWindow, endActiveCallOnQuit } from './calls';
import { getMainWindow } from './session-windows';
import { stopPeriodicUpdateCheck } from './update-checks';

/** Includes the 2 s for ending the active call. */
const CLEAN_UP_TIMEOUT_MS = 3000;

/** Quits again after a prevented quit. Electron ignores a second quit in the same turn of the event loop. */
const quitAgain = () => setImmediate(() => app.quit());

let state: 'running' | 'cleaning up' | 'clean' = 'running';

/** Nothing can call the quit off any more. */
export const isQuitting = (): boolean => state !== 'running';

/** A quit first runs the main window's close guard, then the clean-up. */
export function setupQuitting(): void {
  app.on('before-quit', (event) => {
    const window = getMainWindow();
    if (!window || window.isDestroyed()) return;
    event.preventDefault();
    void closeIfAllowed(window).then((gone) => {
      if (gone) quitAgain();
    });
  });

  app.on('will-quit', (event) => {
    if (state === 'clean') return;
    event.preventDefault();
    if (state === 'cleaning up') return;
    state = 'cleaning up';
    within(CLEAN_UP_TIMEOUT_MS, cleanUp())
      .catch((error) => console.warn('Not everything was ended properly:', error))
      .finally(() => {
        state = 'clean';
        quitAgain();
      });
  });

  // Signing out closes the last window just before it opens the next.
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
