/*
 * Lists the company's documents, adds them from files or pasted text, and removes them after a
 * question. The section holds a copy of the stored list, so each way of changing the store has to
 * make it read again: a removal and a closed paste form call readAgain, and files do it through
 * the filesToRead store. That store also tells the button whether reading is still going on.
 */
import { Trash2 } from 'lucide-react';
import { useEffect, useMemo, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { Button, confirmDialog, IconButton } from '../../core/controls';
import {
  KNOWLEDGE_FILE_TYPES,
  type KnowledgeDocument,
  knowledgeCharacterTotal,
  listKnowledgeDocuments,
  MAX_KNOWLEDGE_TOTAL_CHARS,
  removeKnowledgeDocument,
} from '../knowledge';
import { AssistantSettingsSection, NothingYet } from './AssistantSettingsSection';
import { addFiles, filesToRead } from './add-files';
import { formatLogTime, formatWordCount } from './formats';
import { isPasteKept, PasteForm } from './PasteForm';

function AddFilesButton() {
  const field = useRef<HTMLInputElement>(null);
  // The count lives outside the component, so the button still says "Reading…" when the page was
  // left and opened again meanwhile.
  const isReading = useStore(filesToRead) > 0;
  return (
    <>
      <Button variant="outline" size="sm" working={isReading} onClick={() => field.current?.click()}>
        {isReading ? 'Reading…' : 'Add files'}
      </Button>
      <input
        ref={field}
        type="file"
        multiple
        hidden
        aria-label="Documents"
        accept={KNOWLEDGE_FILE_TYPES.join()}
        onChange={({ currentTarget }) => {
          // The spread copies the files out before the reset below empties the input's own list.
          void addFiles([...(currentTarget.files ?? [])]);
          // The same file can be chosen again.
          currentTarget.value = '';
        }}
      />
    </>
  );
}

interface DocumentRowProps {
  document: KnowledgeDocument;
  onRemoved(): void;
}

function DocumentRow({ document: { id, title, text, addedAt }, onRemoved }: DocumentRowProps) {
  // Counting takes as long as the document.
  const words = useMemo(() => formatWordCount(text), [text]);
  // The store is changed first and the section told afterwards, since onRemoved reads the list
  // from the store. "Cancel" leaves both as they are.
  async function remove(): Promise<void> {
    const isMeant = await confirmDialog({
      title: `Remove "${title}"?`,
      text: "Rivive will no longer answer from it. It is kept on this device only, so it can't be brought back.",
      action: 'Remove',
      danger: true,
    });
    if (!isMeant) return;
    removeKnowledgeDocument(id);
    onRemoved();
  }

  return (
    <li className="flex items-center gap-3 py-2 pr-2 pl-4">
      <p className="min-w-0 flex-1">
        <span className="block truncate text-sm font-medium" title={title}>
          {title}
        </span>
        <span className="block text-xs text-faint">
          {words} · added {formatLogTime(addedAt)}
        </span>
      </p>
      <IconButton label={`Remove ${title}`} title="Remove" onClick={remove}>
        <Trash2 className="size-4" />
      </IconButton>
    </li>
  );
}

export function CompanyKnowledge() {
  const [documents, setDocuments] = useState(() => listKnowledgeDocuments());
  // Opens the form at once if a text was left half-written, so that it isn't forgotten behind a
  // closed button.
  const [isPasting, setPasting] = useState(isPasteKept);
  // Stays false until the button is pressed, so a form that opens by itself does not pull the
  // focus away from the page.
  const [isAsked, setAsked] = useState(false);
  const readAgain = () => setDocuments(listKnowledgeDocuments());
  // addFiles reports nothing back to this section, so any change in the number of files to read is
  // the sign to look again. The effect returns the unsubscribe function, which ends this with the
  // page.
  useEffect(() => filesToRead.subscribe(() => setDocuments(listKnowledgeDocuments())), []);
  // A share of the space and not a percentage: a quarter full is 0.25, which is written as 25%
  // below.
  const used = knowledgeCharacterTotal(documents) / MAX_KNOWLEDGE_TOTAL_CHARS;

  return (
    <AssistantSettingsSection
      title="Company knowledge"
      text="Handbooks, policies and guides Rivive can answer from (Word, PDF, Markdown, text, CSV, HTML). Kept on this device."
      action={
        <>
          <Button
            variant="outline"
            size="sm"
            aria-expanded={isPasting}
            onClick={() => {
              setPasting(!isPasting);
              setAsked(true);
            }}
          >
            Paste text
          </Button>
          <AddFilesButton />
        </>
      }
    >
      {isPasting && (
        <PasteForm
          isAsked={isAsked}
          onClose={() => {
            // Called after "Add" as well as "Cancel". The list is read again in both cases, though
            // only "Add" changes it.
            setPasting(false);
            readAgain();
          }}
        />
      )}
      {documents.length === 0 ? (
        <NothingYet>No documents yet.</NothingYet>
      ) : (
        <ul className="divide-y divide-line rounded-lg border border-line">
          {documents.map((document) => (
            <DocumentRow key={document.id} document={document} onRemoved={readAgain} />
          ))}
        </ul>
      )}
      <p className="mt-2 text-xs text-faint">{Math.round(used * 100)}% of the space for documents used</p>
    </AssistantSettingsSection>
  );
}
