import { useEffect, useEffectEvent, useRef } from 'react';
import { Button } from '../../core/controls';
import { useOnlineStatus } from '../../core/network';
import { RichDescriptionEditor } from '../editor';
import type { UnsavedDescriptions } from './unsaved';

interface DescriptionProps {
  /** Where the texts of such records go. */
  texts: UnsavedDescriptions;
  id: number;
  description: string | undefined;
  canEdit: boolean;
  placeholder?: string;
  /** Stands there for those who cannot write one. */
  none: string;
}

/** The description of a record, saved when the employee leaves it. */
export function Description({ texts, id, description = '', canEdit, placeholder, none }: DescriptionProps) {
  const unsaved = texts.useUnsaved(id);
  const isWritten = unsaved !== undefined && unsaved.state !== 'writing';
  const isOnline = useOnlineStatus();
  /** What stood there when the employee began to write. */
  const before = useRef<string>(undefined);
  const resume = useEffectEvent(() => {
    if (unsaved && unsaved.state !== 'refused') texts.saveKept(id);
  });
  useEffect(() => resume(), []);

  if (!canEdit && !description) return <p className="text-md text-faint">{none}</p>;
  return (
    <>
      <RichDescriptionEditor
        value={isWritten ? unsaved.text : description}
        editable={canEdit}
        placeholder={placeholder}
        onChange={(text) => {
          before.current ??= description;
          texts.keep(id, text, before.current);
        }}
        onCommit={(text) => {
          texts.describe(id, text, before.current ?? description);
          before.current = undefined;
        }}
      />
      {unsaved?.state === 'refused' && (
        <p role="status" className="mt-3 flex items-center gap-1 text-xs text-danger-ink">
          This text isn't saved.
          <Button size="sm" variant="quiet" onClick={() => texts.saveKept(id)} className="ml-1">
            Try again
          </Button>
          <Button size="sm" variant="quiet" onClick={() => texts.forget(id)}>
            Discard it
          </Button>
        </p>
      )}
      {unsaved?.state === 'ready' && !isOnline && (
        <p className="mt-3 text-xs text-faint">This text is saved once there is a network again.</p>
      )}
    </>
  );
}
