import { useEffect, useState } from 'react';
import { listen } from '../../core/events';
import { onDemand } from '../../core/on-demand';
import { useKeyboardShortcuts } from './use-keyboard-shortcuts';

const KeyboardShortcutsModal = onDemand(
  async () => (await import('./KeyboardShortcutsModal')).KeyboardShortcutsModal,
  { ahead: true },
);

/** Lets the shortcuts act on every screen, and lists them when their own is pressed. */
export function KeyboardShortcuts() {
  useKeyboardShortcuts();
  const [isOpen, setOpen] = useState(false);
  useEffect(() => listen('keyboard-show-shortcuts', () => setOpen(true)), []);
  return isOpen && <KeyboardShortcutsModal isOpen onClose={() => setOpen(false)} />;
}
