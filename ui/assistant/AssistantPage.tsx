import { PlaceholderScreen } from '../shell';

export function AssistantPage() {
  return <PlaceholderScreen name="The assistant" />;
}
