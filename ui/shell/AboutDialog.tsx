/*
 * Shows the name of the application, its version where that can be read, and the credit for its
 * emoji. It only informs, so a character typed here closes it and goes on into the text below, by
 * way of `writeOnBelow`.
 */
import { useEffect, useState } from 'react';
import { Dialog, DialogClose, DialogTitle, focusPanel, Mark } from '../core/controls';
import { desktop } from '../core/desktop';
import { writeOnBelow } from '../core/window/use-write-on';

interface AboutDialogProps {
  isOpen: boolean;
  onClose(): void;
}

export function AboutDialog({ isOpen, onClose }: AboutDialogProps) {
  const [version, setVersion] = useState<string>();
  useEffect(() => {
    // Without a desktop the whole chain is skipped. Then, as after a failed reading, `version`
    // stays undefined and its line is left out.
    desktop()
      ?.app.getVersion()
      .then(setVersion, (error) => console.error('The version could not be read:', error));
  }, []);
  return (
    <Dialog
      open={isOpen}
      onClose={onClose}
      onOpenAutoFocus={focusPanel}
      onKeyDown={(event) => writeOnBelow(event, onClose)}
      className="flex max-w-80 flex-col items-center text-center"
    >
      <DialogClose className="absolute top-3 right-3" />
      <span className="mt-2 grid size-14 place-items-center rounded-xl bg-brand text-white">
        <Mark className="size-8" />
      </span>
      <DialogTitle className="mt-4">Rivive</DialogTitle>
      {version && <p className="mt-1 text-sm text-quiet select-text">Version {version}</p>}
      <p className="mt-4 text-xs text-faint select-text">
        Standard emoji: Twemoji, © Twitter, Inc and other contributors, used under CC-BY 4.0
      </p>
    </Dialog>
  );
}
