/*
 * Lists the shortcuts in a dialog: first the commands, gathered by what they do, then the pages,
 * one row each. Both come from the tables in `shortcuts`, and `capsOf` gives the text on the key
 * caps. The dialog handles keys itself: the shortcut for this list closes it, and any other key is
 * passed to `writeOnBelow`.
 */
import type { ReactNode } from 'react';
import { Dialog, DialogClose, DialogTitle, focusPanel, KeyCap } from '../../core/controls';
import { writeOnBelow } from '../../core/window/use-write-on';
import { COMMANDS, capsOf, PAGES, shortcutOf } from './shortcuts';

/**
 * Commands with the same description share one row that shows the keys of them all; the set keeps
 * the order in which descriptions first appear.
 */
const DESCRIPTIONS = new Set(COMMANDS.map(({ description }) => description));

/** Several keys may do the same. */
function Row({ keys, children }: { keys: string[]; children: ReactNode }) {
  return (
    <div className="flex h-8 items-center justify-between gap-4">
      <dt className="truncate text-sm">{children}</dt>
      <dd className="flex gap-1.5">
        {keys.map((caps) => (
          <KeyCap key={caps}>{caps}</KeyCap>
        ))}
      </dd>
    </div>
  );
}

interface KeyboardShortcutsModalProps {
  isOpen: boolean;
  onClose(): void;
}

export function KeyboardShortcutsModal({ isOpen, onClose }: KeyboardShortcutsModalProps) {
  return (
    <Dialog
      open={isOpen}
      onClose={onClose}
      onOpenAutoFocus={focusPanel}
      // Under an open dialog the shortcuts rest, and so does the one that would close this.
      onKeyDown={(event) => {
        const shortcut = shortcutOf(event.nativeEvent);
        // Not every shortcut has an `event`, so its presence is tested before it is read.
        if (!shortcut || !('event' in shortcut) || shortcut.event !== 'keyboard-show-shortcuts')
          return writeOnBelow(event, onClose);
        // Marks the key as used, so that neither the browser nor the shortcuts of the page below
        // act on it as well.
        event.preventDefault();
        onClose();
      }}
    >
      <DialogTitle>Keyboard shortcuts</DialogTitle>
      <dl className="mt-3">
        {[...DESCRIPTIONS].map((description) => (
          <Row
            key={description}
            keys={COMMANDS.filter((command) => command.description === description).map(capsOf)}
          >
            {description}
          </Row>
        ))}
      </dl>
      <dl className="mt-2 border-t border-line pt-2">
        {PAGES.map((shortcut) => (
          <Row key={shortcut.path} keys={[capsOf(shortcut)]}>
            {shortcut.description} <span className="text-faint">{shortcut.name}</span>
          </Row>
        ))}
      </dl>
      <DialogClose className="absolute top-5 right-5" />
    </Dialog>
  );
}
