import type { ReactNode } from 'react';
import { Button, OvertakenNote } from '../../core/controls';
import { useOnlineStatus } from '../../core/network';
import type { UnsavedTexts } from './unsaved-texts';

interface UnsavedNoteProps {
  texts: UnsavedTexts;
  id: number;
  /** Shows what somebody else has written. */
  children(theirs: string): ReactNode;
}

/** Stands below a text that the server does not have yet, and lets the employee decide where that needs a word of theirs. */
export function UnsavedNote({ texts, id, children }: UnsavedNoteProps) {
  const { state, theirs = '' } = texts.useUnsaved(id) ?? {};
  const isOnline = useOnlineStatus();
  const choice = (label: string, act: (id: number) => void) => (
    <Button size="sm" variant="quiet" onClick={() => act(id)} className="ml-1">
      {label}
    </Button>
  );
  if (state === 'refused')
    return (
      <p role="status" className="mt-3 flex items-center text-xs text-danger-ink">
        This text isn't saved.
        {choice('Try again', texts.saveKept)}
        {choice('Discard it', texts.forget)}
      </p>
    );
  if (state === 'ready' && !isOnline)
    return <p className="mt-3 text-xs text-faint">This text is saved once there is a network again.</p>;
  if (state !== 'overtaken') return null;
  return (
    <OvertakenNote
      what="Somebody else has changed this meanwhile."
      onKeep={() => texts.saveKept(id)}
      onTake={() => texts.forget(id)}
    >
      {theirs ? children(theirs) : 'They have emptied it.'}
    </OvertakenNote>
  );
}
