/*
 * Shows the tool steps of a reply in three groups: small chips for steps that only read, a card
 * for each finished document, and a list of cards for actions that may need approval or can be
 * undone. `ToolSteps` sorts the steps into these groups and passes the decision callbacks down.
 * Status lives in the steps it is given, so a press only reports through a callback and the look
 * changes when new steps arrive. Buttons that may vanish after a press first hand the focus to an
 * element around them.
 */
import {
  CircleAlert,
  CircleCheck,
  Clock,
  Download,
  FileText,
  type LucideIcon,
  TriangleAlert,
  Undo2,
  X,
} from 'lucide-react';
import { type MouseEvent, memo, useState } from 'react';
import { Button, cn } from '../../../core/controls';
import { toast } from '../../../core/toast';
import type { AssistantDocument, ToolStep } from '../../core/types';
import { downloadDocument } from '../../documents/download';
import { ACTION_TOOLS, TOOL_TITLES, type ToolName } from '../../tools/catalogue';
import { ToolIcon } from './icons';

/**
 * The cast does not prove that the name is in the catalogue. For an unknown tool `titles` is
 * undefined and the raw name is shown, as it is when the title is empty.
 */
function titleOf({ name, status }: ToolStep): string {
  const titles = TOOL_TITLES[name as ToolName];
  return (titles && (status === 'running' ? titles.running : titles.title)) || name;
}

/**
 * Partial on purpose of the lookup below: a status without an entry, such as `done`, falls back to
 * "Completed".
 */
const STATUSES: Partial<Record<ToolStep['status'], [text: string, look: string, Icon: LucideIcon]>> = {
  approval: ['Needs approval', 'text-warning-ink', CircleAlert],
  undone: ['Undone', 'text-quiet', Undo2],
  denied: ['Declined', 'text-quiet', X],
  running: ['Running', 'text-quiet', Clock],
  error: ['Error', 'text-danger-ink', TriangleAlert],
};

export function ToolStatusPill({ status }: Pick<ToolStep, 'status'>) {
  const [text, look, Icon] = STATUSES[status] ?? (['Completed', 'text-brand', CircleCheck] as const);
  return (
    <span className={cn('inline-flex items-center gap-1 text-xs font-medium whitespace-nowrap', look)}>
      <Icon className={cn('size-3', status === 'running' && 'animate-skeleton')} />
      {text}
    </span>
  );
}

/** The others only read. */
const failureOf = (step: ToolStep): string =>
  step.name === 'create_document' ? 'Couldn’t write the document' : `${titleOf(step)} — couldn't load`;

/**
 * Gets the steps that are neither actions nor carry a document. A document still being written has
 * none yet, so it appears here as a chip until it is done.
 */
function ReadToolChips({ steps }: { steps: readonly ToolStep[] }) {
  if (steps.length === 0) return null;
  return (
    <ul className="flex flex-wrap gap-1.5">
      {steps.map((step) => {
        const isFailed = step.status === 'error';
        return (
          <li
            key={step.id}
            className={cn(
              'inline-flex h-6 items-center gap-1.5 rounded-full border pr-2.5 pl-2 text-xs',
              isFailed
                ? 'border-danger-line bg-danger-tint text-danger-ink'
                : 'border-line bg-surface text-quiet',
            )}
          >
            <ToolIcon
              name={step.name}
              className={cn('size-3.5', step.status === 'running' && 'animate-skeleton')}
            />
            {isFailed ? failureOf(step) : titleOf(step)}
          </li>
        );
      })}
    </ul>
  );
}

const FORMATS: Record<AssistantDocument['format'], string> = { docx: 'Word', pdf: 'PDF', md: 'Markdown' };

function AssistantDocumentCard({
  document,
  summary = '',
}: {
  document: AssistantDocument;
  /**
   * Shown without its first part: "a · b · c" becomes "b · c". With no " · " in it nothing is
   * left, and "Document" stands there instead.
   */
  summary?: string;
}) {
  // The format being saved, or undefined when none is. One value for the whole card disables all
  // its buttons during a save, while only the pressed one reads "Preparing…".
  const [preparing, setPreparing] = useState<AssistantDocument['format']>();
  const own = document.format ?? 'docx';
  // The document's own format comes first and the rest keep the order of `FORMATS`: for `pdf` the
  // buttons are PDF, Word, Markdown.
  const others = (Object.keys(FORMATS) as AssistantDocument['format'][]).filter((format) => format !== own);
  async function save(format: AssistantDocument['format']): Promise<void> {
    setPreparing(format);
    try {
      await downloadDocument(document, format);
    } catch (error) {
      console.error('[Rivive AI] The document could not be saved:', error);
      toast.error('Couldn’t save the document', 'Please try again.');
    }
    // Reached after a failure too, because the catch does not throw again. Without it the buttons
    // would stay disabled.
    setPreparing(undefined);
  }
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-2.5 rounded-lg border border-line bg-surface p-2.5">
      <span className="grid size-10 place-items-center rounded-md bg-ground text-quiet">
        <FileText className="size-5" />
      </span>
      <div className="min-w-40 flex-1">
        <p className="truncate text-base font-medium" title={document.title}>
          {document.title}
        </p>
        <p className="text-xs text-faint">{summary.split(' · ').slice(1).join(' · ') || 'Document'}</p>
      </div>
      <div className="flex gap-1.5">
        {[own, ...others].map((format) => (
          <Button
            key={format}
            size="sm"
            variant={format === own ? 'primary' : 'outline'}
            disabled={preparing !== undefined}
            onClick={() => save(format)}
          >
            {format === own && <Download />}
            {preparing === format ? 'Preparing…' : `${format === own ? 'Download ' : ''}${FORMATS[format]}`}
          </Button>
        ))}
      </div>
    </div>
  );
}

/** What is decided makes way for the next. The button goes with it, and the keyboard stays at its place. */
const inPlace =
  (act: () => void) =>
  ({ currentTarget }: MouseEvent): void => {
    // Focus has to move before `act`, while the button is still in the page. If a focused button
    // is removed, the browser drops the focus and Tab loses its place. The nearest `tabindex`
    // outwards is the list item for a single card, and the outer container for the buttons that
    // decide all.
    currentTarget.closest<HTMLElement>('[tabindex]')?.focus();
    act();
  };

/**
 * Both are optional. Without `onDecision` no Approve or Deny is drawn, and without `onUndo` no
 * undo button, so the same list can be shown just for reading.
 */
interface StepActions {
  onDecision?(stepId: string, isApproved: boolean): void;
  onUndo?(stepId: string): void;
}

/**
 * Memoised, so a card is drawn again only when a prop changes. This relies on unchanged steps
 * keeping their object and on callbacks that stay the same between renders; a step altered in
 * place would not show.
 */
const ActionApprovalCard = memo(function ActionApprovalCard({
  step,
  isOnly,
  onDecision,
  onUndo,
}: StepActions & { step: ToolStep; isOnly: boolean }) {
  const { id, name, status, summary, error, preview, undoLabel } = step;
  const [isUndoing, setUndoing] = useState(false);
  const isWaiting = status === 'approval';
  // The preview appears while the change waits, and stays after a refusal or an error. For `done`
  // and `undone` the summary takes over in the upper row. Only a refused preview is struck
  // through.
  return (
    <li
      tabIndex={-1}
      className={cn(
        'ring-inside relative -mt-px border bg-surface first:mt-0 first:rounded-t-lg last:rounded-b-lg',
        isWaiting ? 'z-1 border-warning-line' : 'border-line',
      )}
    >
      <div className="flex min-h-10 items-center gap-2.5 py-1.5 pr-2 pl-3">
        <ToolIcon
          name={name}
          className={cn('size-4 shrink-0 text-faint', status === 'running' && 'animate-skeleton')}
        />
        <p className="flex min-w-0 flex-1 flex-wrap items-center gap-x-2.5 text-sm">
          <span className="font-medium">{titleOf(step)}</span>
          <ToolStatusPill status={status} />
          {(status === 'done' || status === 'undone') && (
            <span className="min-w-0 truncate text-quiet">{summary}</span>
          )}
          {status === 'error' && <span className="text-danger-ink wrap-anywhere">{error}</span>}
        </p>
        {status === 'done' && undoLabel && onUndo && (
          <Button
            size="sm"
            variant="quiet"
            working={isUndoing}
            onClick={inPlace(() => {
              setUndoing(true);
              onUndo(id);
            })}
          >
            <Undo2 />
            {undoLabel}
          </Button>
        )}
      </div>
      {preview && (isWaiting || status === 'denied' || status === 'error') && (
        <div className="flex flex-wrap items-end justify-end gap-x-4 gap-y-2.5 pr-2 pb-2 pl-9.5">
          <p
            className={cn(
              'min-w-56 flex-1 pb-1 text-base whitespace-pre-wrap wrap-anywhere',
              status === 'denied' && 'text-faint line-through',
            )}
          >
            {preview}
          </p>
          {isWaiting && onDecision && (
            <div className="flex gap-1.5">
              <Button
                size="sm"
                variant={isOnly ? 'primary' : 'outline'}
                onClick={inPlace(() => onDecision(id, true))}
              >
                Approve
              </Button>
              <Button size="sm" variant="outline" onClick={inPlace(() => onDecision(id, false))}>
                Deny
              </Button>
            </div>
          )}
        </div>
      )}
    </li>
  );
});

/** What the assistant looked at, wrote and changed, and what waits for a decision. */
export function ToolSteps({ steps, onDecision, onUndo }: StepActions & { steps: readonly ToolStep[] }) {
  if (steps.length === 0) return null;
  // Counts over all steps and steers two things: from two on, the bar that decides all appears; at
  // exactly one, that card's Approve button gets the primary look.
  const waiting = steps.filter(({ status }) => status === 'approval');
  const actions = steps.filter(({ name }) => ACTION_TOOLS.has(name));
  // Calls `onDecision` once for each waiting step, in their order. The list is the one from this
  // render, so steps that change status during the loop do not shift it.
  const decideAll = (isApproved: boolean) => {
    for (const { id } of waiting) onDecision?.(id, isApproved);
  };
  // The container can take focus by code but not by Tab. It is the place `inPlace` finds for
  // "Approve all" and "Deny all", whose bar has no `tabindex` and goes away once fewer than two
  // steps wait.
  return (
    <div tabIndex={-1} className="space-y-3 outline-none">
      {waiting.length > 1 && onDecision && (
        <div className="flex items-center gap-3 rounded-lg bg-warning-tint py-2 pr-2.25 pl-3">
          <p className="min-w-0 flex-1 text-sm font-medium text-warning-ink">
            {waiting.length} changes waiting for your approval
          </p>
          <div className="flex gap-1.5">
            <Button size="sm" onClick={inPlace(() => decideAll(true))}>
              Approve all
            </Button>
            <Button size="sm" variant="outline" onClick={inPlace(() => decideAll(false))}>
              Deny all
            </Button>
          </div>
        </div>
      )}
      <ReadToolChips steps={steps.filter(({ name, document }) => !ACTION_TOOLS.has(name) && !document)} />
      {steps.map(
        ({ id, document, status, summary }) =>
          document &&
          status === 'done' && <AssistantDocumentCard key={id} document={document} summary={summary} />,
      )}
      {actions.length > 0 && (
        <ul className="isolate">
          {actions.map((step) => (
            <ActionApprovalCard
              key={step.id}
              step={step}
              isOnly={waiting.length === 1}
              onDecision={onDecision}
              onUndo={onUndo}
            />
          ))}
        </ul>
      )}
    </div>
  );
}
