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

/** The description of a record, saved when the employee leaves it. */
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
        onChange={keep}
        onCommit={write}
      />
      <UnsavedNote texts={texts} id={id}>
        {(theirs) => <RichDescriptionEditor key={theirs} value={theirs} editable={false} />}
      </UnsavedNote>
    </>
  );
}
