import { MeetingsCalendar } from './meetings/MeetingsCalendar';

/** The route's screen; it takes the whole sheet. */
export const MeetingsCalendarPage = MeetingsCalendar;
