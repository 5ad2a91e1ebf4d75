import type { Ref } from 'react';
import { type DescriptionEditorHandle, RichDescriptionEditor } from '../editor';
import { UnsavedNote } from './UnsavedNote';
import type { UnsavedTexts } from './unsaved-texts';
import { useWriting } from './use-writing';

interface DescriptionProps {
  ref?: Ref<DescriptionEditorHandle>;
  /** Where the texts of such records go. */
  texts: UnsavedTexts;
  id: number;
  description: string | undefined;
  canEdit: boolean;
  placeholder?: string;
  /** Stands there for those who cannot write one. */
  none: string;
}

/**
 * Whoever presses behind a full line, above the first or below the last one means the text. What they write next would go on in
 * another field, as in a message about the task.
 */
const AROUND = '-mx-6 px-6 -mt-5 pt-5 -mb-8 pb-8';

/** The description of a record, saved when the employee leaves it or has gone away. */
export function Description({
  ref,
  texts,
  id,
  description = '',
  canEdit,
  placeholder,
  none,
}: DescriptionProps) {
  const { shown, keep, write } = useWriting(texts, id, description);

  if (!canEdit && !description) return <p className="text-md text-faint">{none}</p>;
  return (
    <>
      <RichDescriptionEditor
        ref={ref}
        value={shown}
        editable={canEdit}
        placeholder={placeholder}
        className={AROUND}
        onChange={keep}
        onCommit={write}
        keepsLong
      />
      {/* On top of that space, and a note below the count of letters. */}
      <div className="relative not-empty:pt-1">
        <UnsavedNote texts={texts} id={id}>
          {(theirs) => <RichDescriptionEditor key={theirs} value={theirs} editable={false} />}
        </UnsavedNote>
      </div>
    </>
  );
}
