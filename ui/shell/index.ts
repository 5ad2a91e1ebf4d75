export { answerNotices } from './notices/answers';
export { notificationService } from './notification-service';
export { Section as SettingsSection } from './settings/Section';
export { SwitchRow } from './settings/SwitchRow';
