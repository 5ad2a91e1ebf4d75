import { PlaceholderScreen } from '../shell';

export function CallRingWindowPage() {
  return <PlaceholderScreen name="The window of incoming calls" framed={false} />;
}
