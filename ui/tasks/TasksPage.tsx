import { PlaceholderScreen } from '../shell';

export function Tasks() {
  return <PlaceholderScreen name="The task list" />;
}
