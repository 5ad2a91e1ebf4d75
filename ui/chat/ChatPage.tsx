import { useEffect, useState } from 'react';
import { listen } from '../core/events';
import { KeyboardShortcutsModal, PlaceholderScreen } from '../shell';

export function Chat() {
  const [showsShortcuts, setShowsShortcuts] = useState(false);
  useEffect(() => listen('keyboard-show-shortcuts', () => setShowsShortcuts(true)), []);
  return (
    <>
      <PlaceholderScreen name="Chat" />
      <KeyboardShortcutsModal isOpen={showsShortcuts} onClose={() => setShowsShortcuts(false)} />
    </>
  );
}
