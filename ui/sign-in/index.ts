export { PasswordField } from './fields';
export { renewSavedPassword } from './remembered';
export { passwordProblem } from './reset/fields';
export { disabledReason } from './select-workspace';
export { useSignOut } from './use-sign-out';
