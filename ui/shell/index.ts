export { answerNotices } from './notices/answers';
export { notificationService } from './notification-service';
export { PlaceholderScreen } from './PlaceholderScreen';
