export { answerNotices } from './notices/answers';
export { notificationService } from './notification-service';
export { PlaceholderScreen } from './PlaceholderScreen';
export { Section as SettingsSection } from './settings/Section';
export { SwitchRow } from './settings/SwitchRow';
