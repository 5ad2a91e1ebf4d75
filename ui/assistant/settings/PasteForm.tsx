import { useState } from 'react';
import { Button, Form, Input, TextArea } from '../../core/controls';
import { useUnsaved } from '../../core/controls/use-unsaved';
import { toast } from '../../core/toast';
import { addKnowledgeDocument } from '../knowledge';

const EMPTY = { title: '', text: '' };

interface PasteFormProps {
  /** What was typed outlasts a look at something else in the tab. */
  isOpen: boolean;
  onClose(): void;
}

/** Takes a document of the company as text. */
export function PasteForm({ isOpen, onClose }: PasteFormProps) {
  const [typed, setTyped] = useState(EMPTY);
  const { title, text } = typed;
  useUnsaved(isOpen && typed !== EMPTY);
  if (!isOpen) return null;

  function add(): void {
    try {
      addKnowledgeDocument(title, text);
    } catch (error) {
      toast.error("Couldn't add document", (error as Error).message);
      return;
    }
    setTyped(EMPTY);
    onClose();
  }

  return (
    <Form onSubmit={add} className="mb-5">
      <Input
        dense
        autoFocus
        aria-label="Title"
        placeholder="Title, e.g. Leave Policy"
        value={title}
        onChange={(event) => setTyped({ ...typed, title: event.currentTarget.value })}
      />
      <TextArea
        rows={6}
        aria-label="Document text"
        placeholder="Paste the document text"
        value={text}
        onChange={(event) => setTyped({ ...typed, text: event.currentTarget.value })}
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
