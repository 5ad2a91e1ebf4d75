import { isWanted, requestPermission, show, showsInApp } from './show';
import { subjects } from './subjects';

/** Notices of what happens: a card while the employee looks at the window, else a notice of the system. */
export const notificationService = { show, showsInApp, isWanted, requestPermission, ...subjects };
