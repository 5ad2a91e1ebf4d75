import { useStore } from 'zustand';
import { networkManager } from './network-manager';

/** Whether there is a network; draws its user again at every change. */
export const useOnlineStatus = (): boolean => useStore(networkManager.state);
