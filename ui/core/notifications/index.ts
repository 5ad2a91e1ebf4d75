export { answerNotices } from './answers';
export { notificationService } from './notification-service';
