export { collectDeviceInfo, type DeviceInfo, getDeviceSessionId } from './device';
export { clearStoredProfile, fetchAndStoreProfile } from './profile-store';
export { useLogin } from './use-login';
