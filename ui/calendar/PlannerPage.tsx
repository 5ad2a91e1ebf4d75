import { PlaceholderScreen } from '../shell';

export function PlannerPage() {
  return <PlaceholderScreen name="The planner" />;
}
