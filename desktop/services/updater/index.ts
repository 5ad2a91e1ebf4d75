import { join } from 'node:path';
import { app } from 'electron';
import { args } from '../../main/checks';
import { letGo } from '../../main/close-guard';
import { onPlainRequest, onRequest, tell } from '../../main/door';
import { firstWindow } from '../../main/windows';
import { AutoUpdaterService, type Surroundings } from './AutoUpdaterService';
import { loadPlatformUpdater } from './platform-updater';
import { openUpdateLog } from './update-log';

/** The page says that it is installing before the window goes away. */
const INSTALL_DELAY_MS = 900;

let service: AutoUpdaterService | undefined;

export function getAutoUpdater(): AutoUpdaterService {
  service ??= createService();
  return service;
}

function createService(): AutoUpdaterService {
  const folder = app.getPath('userData');
  const log = openUpdateLog(join(folder, 'updates.log'));
  return new AutoUpdaterService({
    version: app.getVersion(),
    flagFile: join(folder, '.just-updated'),
    log,
    loadUpdater: () => loadPlatformUpdater(log),
    firstWindow,
    tell: tell as Surroundings['tell'],
    letGo,
    quit: () => app.quit(),
  });
}

export function setupUpdateHandlers(): void {
  onRequest('app:checkForUpdates', args(), async () => {
    const { error, updateAvailable, currentVersion, latestVersion, releaseNotes } =
      await getAutoUpdater().checkForUpdates();
    if (error) throw new Error(error);
    const versions = { updateAvailable, currentVersion, latestVersion };
    return updateAvailable
      ? { ...versions, releaseNotes }
      : { ...versions, message: 'You are running the latest version' };
  });

  onRequest('app:downloadUpdate', args(), async () => {
    if (!getAutoUpdater().isUpdateAvailable()) throw new Error('No update available');
    if (!(await getAutoUpdater().downloadAndInstall())) throw new Error('Download failed to start');
  });

  onPlainRequest(
    'app:getJustUpdated',
    args(),
    () => {
      const version = getAutoUpdater().getJustUpdated();
      getAutoUpdater().acknowledgeJustUpdated();
      return { justUpdated: Boolean(version), version: version || null, currentVersion: app.getVersion() };
    },
    () => ({ justUpdated: false }),
  );

  onRequest('app:installUpdate', args(), () => {
    setTimeout(() => getAutoUpdater().quitAndInstallUpdate(), INSTALL_DELAY_MS);
  });
}
