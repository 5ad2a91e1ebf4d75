/*
 * Takes a document as a title and a pasted text, and keeps both as a draft until it is added.
 * useKeptForm holds the fields under one name, and isPasteKept asks by the same name whether the
 * section should open the form by itself. Adding drops the draft; closing the form does not.
 */
import { useEffect, useRef } from 'react';
import { Button, Form, Input, TextArea } from '../../core/controls';
import { isKept } from '../../core/session/kept';
import { useKeptForm } from '../../core/session/use-kept-form';
import { toast } from '../../core/toast';
import { halfWrittenField } from '../../core/window/written';
import { addKnowledgeDocument, LONGEST_TITLE } from '../knowledge';

/**
 * Used both for keeping the draft and for asking about it. With two different names the form would
 * no longer open by itself.
 */
const NAME = 'assistant_document';
const EMPTY = { title: '', text: '' };
/**
 * Spaces and line breaks alone are not a draft worth keeping.
 */
const isWritten = ({ title, text }: typeof EMPTY): boolean => (title + text).trim() !== '';

/** Whether one was left half-written. */
export const isPasteKept = (): boolean => isKept(NAME);

interface PasteFormProps {
  /** By a press, and not because one was left half-written. */
  isAsked: boolean;
  /**
   * Called after a document was added and on "Cancel". The draft is not dropped by "Cancel", so it
   * is there at the next opening.
   */
  onClose(): void;
}

/** Takes a document of the company as text. */
export function PasteForm({ isAsked, onClose }: PasteFormProps) {
  const { form, change, forget } = useKeptForm(NAME, () => EMPTY, isWritten);
  const { title, text } = form;
  const panel = useRef<HTMLFormElement>(null);
  // Whoever asks for a half-written one goes on where they were writing in it.
  useEffect(() => {
    // A form that opened by itself leaves the focus where it is.
    if (!isAsked || !panel.current) return;
    // With only the text begun, that is the field to go on in. With nothing begun, it is the first
    // input, the title.
    const field = halfWrittenField(panel.current) ?? panel.current.querySelector('input');
    field?.focus();
  }, [isAsked]);

  function add(): void {
    try {
      // Throws when the document can't be taken, with a message fit to show. The form then stays
      // open with all that was pasted.
      addKnowledgeDocument(title, text);
    } catch (error) {
      toast.error("Couldn't add document", (error as Error).message);
      return;
    }
    // Before closing, or the added text would be kept as a draft and the form would open with it
    // again.
    forget();
    onClose();
  }

  return (
    <Form ref={panel} onSubmit={add} className="mb-5">
      <Input
        dense
        aria-label="Title"
        placeholder="Title, e.g. Leave Policy"
        maxLength={LONGEST_TITLE}
        value={title}
        onChange={(event) => change({ title: event.currentTarget.value })}
      />
      <TextArea
        rows={6}
        aria-label="Document text"
        placeholder="Paste the document text"
        value={text}
        onChange={(event) => change({ text: event.currentTarget.value })}
        className="mt-2"
      />
      <div className="mt-3 flex justify-end gap-2">
        <Button variant="outline" onClick={onClose}>
          Cancel
        </Button>
        <Button type="submit" disabled={!title.trim() || !text.trim()}>
          Add
        </Button>
      </div>
    </Form>
  );
}
