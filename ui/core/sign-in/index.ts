export { collectDeviceInfo, type DeviceInfo, getDeviceSessionId } from './device';
export { clearStoredProfile, fetchAndStoreProfile } from './profile-store';
export { disabledReason } from './select-workspace';
export { useLogin } from './use-login';
export { useSignOut } from './use-sign-out';
