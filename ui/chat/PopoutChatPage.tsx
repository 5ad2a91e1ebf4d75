import { PlaceholderScreen } from '../shell';

export function PopoutChatPage() {
  return (
    <main className="h-dvh bg-surface">
      <PlaceholderScreen name="Chat" />
    </main>
  );
}
