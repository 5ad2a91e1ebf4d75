import { useEffect, useState } from 'react';
import { listen } from '../../core/events';
import { KeyboardShortcutsModal } from './KeyboardShortcutsModal';
import { useKeyboardShortcuts } from './use-keyboard-shortcuts';

/** Lets the shortcuts act on every screen, and lists them when their own is pressed. */
export function KeyboardShortcuts() {
  useKeyboardShortcuts();
  const [isOpen, setOpen] = useState(false);
  useEffect(() => listen('keyboard-show-shortcuts', () => setOpen(true)), []);
  return <KeyboardShortcutsModal isOpen={isOpen} onClose={() => setOpen(false)} />;
}
