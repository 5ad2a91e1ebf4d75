import { join } from 'node:path';
import { app } from 'electron';
import type { AppUpdater } from 'electron-updater';
import { isTrial } from '../../utils/environment';
import { replaceOwnFile } from '../../utils/replace-file';
import { isSafeAddress } from '../../utils/safe-address';
import type { UpdateLog } from './update-log';

/** Loads the updater of this system. Done late, as it would slow down the start. */
export async function loadPlatformUpdater(log: UpdateLog): Promise<AppUpdater> {
  if (isTrial()) throw new Error('This is a trial build, which receives no updates');
  const { autoUpdater } = await import('electron-updater');
  autoUpdater.logger = log;
  autoUpdater.autoDownload = false;
  // An employee who missed the restart prompt gets the update with the next quit.
  autoUpdater.autoInstallOnAppQuit = true;
  autoUpdater.autoRunAppAfterInstall = true;
  autoUpdater.allowPrerelease = true;
  // The signature of a web installer does not cover what it downloads.
  autoUpdater.disableWebInstaller = true;
  if (!app.isPackaged && process.env.RIVIVE_UPDATE_FEED)
    followFeed(autoUpdater, new URL(process.env.RIVIVE_UPDATE_FEED));
  return autoUpdater;
}

/** For an application run from its sources. An installed one uses the feed that it was packaged with. */
function followFeed(updater: AppUpdater, feed: URL): void {
  if (!isSafeAddress(feed)) throw new Error('Updates are only taken over an encrypted connection');
  const file = join(app.getPath('userData'), 'update-feed.json');
  const configuration = { provider: 'generic', url: feed.href, updaterCacheDirName: 'rivive-updater' };
  replaceOwnFile(file, JSON.stringify(configuration));
  updater.updateConfigPath = file;
  updater.forceDevUpdateConfig = true;
}
