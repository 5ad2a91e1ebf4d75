import { PlaceholderScreen } from '../shell';

export function TimesheetPage() {
  return <PlaceholderScreen name="The timesheet" />;
}
