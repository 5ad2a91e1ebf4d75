export { networkManager } from './network-manager';
export { OfflineNotice } from './OfflineNotice';
export { useOnlineStatus } from './use-online-status';
