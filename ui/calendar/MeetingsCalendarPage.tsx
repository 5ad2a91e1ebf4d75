import { PlaceholderScreen } from '../shell';

export function MeetingsCalendarPage() {
  return <PlaceholderScreen name="The meetings calendar" />;
}
