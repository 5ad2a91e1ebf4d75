import { join } from 'node:path';
import { app } from 'electron';
import type { AppUpdater } from 'electron-updater';
import { replaceOwnFile } from '../../utils/replace-file';
import { isSafeAddress } from '../../utils/safe-address';
import type { UpdateLog } from './update-log';

/** Loads what checks, downloads and installs updates on this system; the start of the application does not wait for it. */
export async function loadPlatformUpdater(log: UpdateLog): Promise<AppUpdater> {
  const { autoUpdater } = await import('electron-updater');
  autoUpdater.logger = log;
  autoUpdater.autoDownload = false;
  // Whoever missed the question whether to restart gets the update with the next quit.
  autoUpdater.autoInstallOnAppQuit = true;
  autoUpdater.autoRunAppAfterInstall = true;
  autoUpdater.allowPrerelease = true;
  // The signature of such an installer would not cover what it loads later.
  autoUpdater.disableWebInstaller = true;
  if (!app.isPackaged && process.env.RIVIVE_UPDATE_FEED)
    followFeed(autoUpdater, new URL(process.env.RIVIVE_UPDATE_FEED));
  return autoUpdater;
}

/** An installed application knows the feed that it was packaged with; one run from its sources may be given one. */
function followFeed(updater: AppUpdater, feed: URL): void {
  if (!isSafeAddress(feed)) throw new Error('Updates are only taken over an encrypted connection');
  const file = join(app.getPath('userData'), 'update-feed.json');
  const configuration = { provider: 'generic', url: feed.href, updaterCacheDirName: 'rivive-updater' };
  replaceOwnFile(file, JSON.stringify(configuration));
  updater.updateConfigPath = file;
  updater.forceDevUpdateConfig = true;
}
