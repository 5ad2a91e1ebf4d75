export { collectDeviceInfo, type DeviceInfo, getDeviceSessionId } from './device';
export { PasswordField } from './fields';
export { clearStoredProfile, fetchAndStoreProfile } from './profile-store';
export { renewSavedPassword } from './remembered';
export { passwordProblem } from './reset/fields';
export { disabledReason } from './select-workspace';
export { useLogin } from './use-login';
export { useSignOut } from './use-sign-out';
