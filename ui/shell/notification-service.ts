import { isWanted, requestPermission, show, showsInApp } from './notices/show';
import { subjects } from './notices/subjects';

/** Notices of what happens: a card while the employee looks at the window, else a notice of the system. */
export const notificationService = { show, showsInApp, isWanted, requestPermission, ...subjects };
