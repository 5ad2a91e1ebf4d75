import { useEffect, useEffectEvent, useRef } from 'react';
import { RichDescriptionEditor } from '../editor';
import { UnsavedNote } from './UnsavedNote';
import type { UnsavedTexts } from './unsaved-texts';

interface DescriptionProps {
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
export function Description({ texts, id, description = '', canEdit, placeholder, none }: DescriptionProps) {
  const unsaved = texts.useUnsaved(id);
  const isWritten = unsaved !== undefined && unsaved.state !== 'writing';
  /** What stood there when the employee began to write. */
  const before = useRef<string>(undefined);
  const resume = useEffectEvent(() => {
    if (unsaved && ['writing', 'ready'].includes(unsaved.state)) texts.saveKept(id);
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
          texts.write(id, text, before.current ?? description);
          before.current = undefined;
        }}
      />
      <UnsavedNote texts={texts} id={id}>
        {(theirs) => <RichDescriptionEditor key={theirs} value={theirs} editable={false} />}
      </UnsavedNote>
    </>
  );
}
