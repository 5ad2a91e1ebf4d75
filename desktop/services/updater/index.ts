import type { BrowserWindow } from 'electron';
import { refuse, refuseRequests } from '../../main/unavailable';

export interface AutoUpdaterService {
  setLoginWindow(window: BrowserWindow): void;
  setMainWindow(window: BrowserWindow): void;
  checkForUpdatesInBackground(): Promise<unknown>;
  /** Announces to the page in front that the application was updated, if it was. */
  showUpdateSuccessDialog(): void;
  /** The version that the application has just been updated to. */
  getJustUpdated(): string | false;
  isInstallingUpdate(): boolean;
}

const service: AutoUpdaterService = {
  setLoginWindow() {},
  setMainWindow() {},
  checkForUpdatesInBackground: async () => refuse(),
  showUpdateSuccessDialog() {},
  getJustUpdated: () => false,
  isInstallingUpdate: () => false,
};

export const getAutoUpdater = (): AutoUpdaterService => service;

export function setupUpdateHandlers(): void {
  refuseRequests('app:checkForUpdates', 'app:downloadUpdate', 'app:getJustUpdated', 'app:installUpdate');
}
