/*
 * Gives a page its three bridges, but only if the process was started with a page set-up and the
 * address begins with the application's own.
 */
import { contextBridge, ipcRenderer } from 'electron';
import { BRIDGE_NAME, STORAGE_BRIDGE_NAME, VERSION_BRIDGE_NAME, type VersionBridge } from '../../bridge';
import { makeBridge } from './bridge-object';
import { fromArguments } from './page-setup';
import { sealWith } from './seal';

const setup = fromArguments(process.argv);

if (setup && location.href.startsWith(setup.home)) {
  // The comparison runs in the page's world, where both arguments are the page's own functions
  // again.
  const isSame = (a: unknown, b: unknown): boolean =>
    contextBridge.executeInMainWorld({ func: () => Object.is })(a, b);
  const bridge = makeBridge(ipcRenderer, setup, isSame);
  const versions: VersionBridge = {
    getAppVersion: bridge.app.getVersion,
    onUpdateSuccessful: bridge.updater.onUpdateSuccessful,
  };
  contextBridge.exposeInMainWorld(BRIDGE_NAME, bridge);
  contextBridge.exposeInMainWorld(VERSION_BRIDGE_NAME, versions);
  contextBridge.exposeInMainWorld(STORAGE_BRIDGE_NAME, sealWith(setup.storageKey));
}
