export { AuthProvider } from './AuthProvider';
export {
  employeeInWorkspace,
  forceOtherDeviceApi,
  forgotPasswordApi,
  getProfileApi,
  getWorkspacesApi,
  handoffForceOtherDeviceApi,
  handoffLoginApi,
  loginApi,
  resetPasswordApi,
  selectWorkspaceApi,
  signInRequest,
  switchWorkspaceApi,
} from './client';
export { useAuthContext, useOptionalAuthContext } from './context';
export type { LoginResult } from './normalize';
export { countUnsentWork, holdOwnWork, isOwnAccount } from './own-work';
export {
  changeProfile,
  getSessionEmployee,
  getSessionStorage,
  refreshProfile,
  unsentKey,
} from './session';
export { type ActiveSession, SignInError } from './sign-in-error';
export { storeProfile } from './stored-session';
export type * from './types';
