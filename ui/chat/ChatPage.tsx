import { PlaceholderScreen } from '../shell';

export function Chat() {
  return <PlaceholderScreen name="Chat" />;
}
