import { PlaceholderScreen } from '../shell';

export function PopoutChatPage() {
  return <PlaceholderScreen name="Chat" framed={false} />;
}
