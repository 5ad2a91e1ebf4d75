export { disabledReason } from './disabled-reason';
export { PasswordField } from './fields';
export { renewSavedPassword } from './remembered';
export { passwordProblem } from './reset/fields';
export { useSignOut } from './use-sign-out';
