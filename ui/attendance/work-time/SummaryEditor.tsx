import { useEditorState } from '@tiptap/react';
import { FilePen, Sparkles } from 'lucide-react';
import { useEffect, useState } from 'react';
import { requestSummaryDraft } from '../../chat';
import { Button, cn, FieldError, NoteState } from '../../core/controls';
import { apiErrorText } from '../../core/request';
import { countCharacters, RichTextField, replaceText, useRichText } from '../../core/rich-text';
import { giveTyped } from '../../core/window/typed-ahead';
import { pasteAsSummaryLines } from './paste-lines';
import { markdownToSummaryHtml, SUMMARY_CHARACTER_LIMIT } from './summary-text';

const QUESTION = 'What did you accomplish today?';

async function draftSummary(): Promise<string> {
  const { draft, awaitingFreeForm, reply } = await requestSummaryDraft();
  if (draft) return markdownToSummaryHtml(draft);
  const reason = "Rivive couldn't draft a summary from today's activity. Please write it yourself.";
  throw new Error((awaitingFreeForm && reply) || reason);
}

interface SummaryEditorProps {
  /** The summary to begin with, as HTML. */
  html: string;
  /** What was submitted so far. */
  submitted: string;
  /** A draft whose place something else has taken. */
  older?: string;
  onChange(html: string): void;
  /** Told the draft that is offered from now on, if any. */
  onOffer(html: string | undefined): void;
  /** Told why no draft could be had, and null when another is asked for. */
  onProblem(text: string | null): void;
}

/** The text of the daily summary, which the assistant can draft once. */
export function SummaryEditor({ html, submitted, older, onChange, onOffer, onProblem }: SummaryEditorProps) {
  const [offered, setOffered] = useState(older);
  const [draft, setDraft] = useState<'none' | 'coming' | 'written'>('none');
  const editor = useRichText({
    label: QUESTION,
    html,
    placeholder: '• Key tasks completed\n• Challenges faced\n• Next steps...',
    className: 'min-h-62.5',
    limit: SUMMARY_CHARACTER_LIMIT,
    onChange,
    onPaste: pasteAsSummaryLines,
  });
  const count = useEditorState({ editor, selector: () => countCharacters(editor.state.doc) });
  const isFull = count >= SUMMARY_CHARACTER_LIMIT;
  const [isSubmitted] = useState(html !== '' && html === submitted);
  useEffect(() => giveTyped(isSubmitted), [isSubmitted]);

  function offer(html: string | undefined): void {
    setOffered(html);
    onOffer(html);
  }

  /** The employee's own words are offered again when something else takes their place. */
  function replace(text: string, offeredStill = ''): void {
    const former = replaceText(editor, text);
    offer((former === submitted ? '' : former) + offeredStill || undefined);
  }

  async function write(): Promise<void> {
    const before = editor.state.doc;
    setDraft('coming');
    onProblem(null);
    try {
      const written = await draftSummary();
      if (editor.isDestroyed) return;
      // Nobody who writes on meanwhile is interrupted in the middle of a sentence.
      if (editor.state.doc.eq(before)) replace(written, offered);
      else offer(written + (offered ?? ''));
      setDraft('written');
    } catch (error) {
      onProblem(apiErrorText(error, 'Failed to generate summary'));
      setDraft('none');
    }
  }

  return (
    <>
      {offered && (
        <NoteState icon={<FilePen />} title="You have another draft" className="mb-3 shrink-0">
          <Button variant="outline" size="sm" disabled={draft === 'coming'} onClick={() => replace(offered)}>
            Use the draft
          </Button>
        </NoteState>
      )}
      <div className="mb-2 flex items-baseline justify-between text-sm">
        <span className="font-medium">{QUESTION}</span>
        <span
          className={cn(
            'text-xs tabular-nums text-faint',
            count > 0.8 * SUMMARY_CHARACTER_LIMIT && 'text-warning-ink',
            isFull && 'font-semibold text-danger-ink',
          )}
        >
          {count}/{SUMMARY_CHARACTER_LIMIT}
        </span>
      </div>
      <RichTextField
        editor={editor}
        // In a low window it leaves room for what stands around it.
        className={cn('max-h-110 min-h-20', isFull && 'border-danger focus-within:border-danger')}
      />
      {isFull && <FieldError>Maximum character limit reached</FieldError>}
      <div className="mt-2 flex justify-end">
        {/* A button that is off hears no pointer. */}
        <span
          title={draft === 'written' ? 'Summary already generated' : 'Let Rivive write your daily summary'}
        >
          <Button
            variant="outline"
            working={draft === 'coming'}
            disabled={draft === 'written'}
            onClick={write}
          >
            <Sparkles />
            {{ none: 'Write with Rivive', coming: 'Writing...', written: 'Written with Rivive' }[draft]}
          </Button>
        </span>
      </div>
    </>
  );
}
