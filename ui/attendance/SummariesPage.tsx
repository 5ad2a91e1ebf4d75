import { PlaceholderScreen } from '../shell';

export function SummariesPage() {
  return <PlaceholderScreen name="The list of summaries" />;
}
