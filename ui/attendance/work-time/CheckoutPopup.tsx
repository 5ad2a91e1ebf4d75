import { CircleX, SquareCheck } from 'lucide-react';
import { lazy, Suspense, useState } from 'react';
import { Button, cn, Dialog, DialogFooter, DialogText, DialogTitle, DotSpinner } from '../../core/controls';

const SummaryEditor = lazy(async () => ({ default: (await import('./SummaryEditor')).SummaryEditor }));

/** Below a long text in a low window a problem would go unseen. */
const bringIntoSight = (box: HTMLElement | null) => box?.scrollIntoView({ block: 'nearest' });

function Waiting({ text, className }: { text: string; className?: string }) {
  return (
    <div
      role="status"
      className={cn('flex flex-col items-center justify-center gap-4 text-sm text-quiet', className)}
    >
      <DotSpinner size="lg" />
      {text}
    </div>
  );
}

interface CheckoutPopupProps {
  /** What was written earlier today, as HTML. */
  initialSummary?: string;
  /** Told the text at each change of it. */
  onChange(html: string): void;
  onClose(): void;
  /** Checks out with the summary; a failure's message is shown. */
  onSubmit(html: string): Promise<void>;
}

/** Asks for the summary of the day that ends. */
export function CheckoutPopup({ initialSummary, onChange, onClose, onSubmit }: CheckoutPopupProps) {
  /** Nothing until the editor has read what it begins with. */
  const [summary, setSummary] = useState<string>();
  const [isSubmitting, setSubmitting] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);

  function change(html: string): void {
    if (summary !== undefined) onChange(html);
    setSummary(html);
  }

  async function submit(): Promise<void> {
    if (!summary) return;
    setSubmitting(true);
    setProblem(null);
    try {
      await onSubmit(summary);
    } catch (error) {
      setProblem((error as Error).message || 'Failed to submit summary');
      setSubmitting(false);
    }
  }

  return (
    <Dialog
      open
      onClose={() => isSubmitting || onClose()}
      className="flex max-h-[85vh] max-w-150 flex-col overflow-hidden p-0"
    >
      <header className="flex items-center gap-3 px-6 pt-6 pb-4">
        <span className="grid size-10 shrink-0 place-items-center rounded-full bg-brand-tint text-brand">
          <SquareCheck className="size-5" />
        </span>
        <div>
          <DialogTitle>Daily Summary</DialogTitle>
          <DialogText className="mt-0 text-sm">Share your progress and accomplishments for today</DialogText>
        </div>
      </header>
      {/* Leaves room for the focus ring of its last button. */}
      <div className="scroll-y min-h-0 flex-1 pr-4 pb-1 pl-6">
        <Suspense fallback={<Waiting text="Loading your summary..." className="h-80" />}>
          <SummaryEditor html={initialSummary ?? ''} onChange={change} onProblem={setProblem} />
        </Suspense>
        {problem && (
          <p
            role="alert"
            ref={bringIntoSight}
            className="mt-3 flex gap-2 rounded-md bg-danger-tint px-3 py-2 text-sm text-danger-ink wrap-anywhere"
          >
            <CircleX className="mt-0.5" />
            {problem}
          </p>
        )}
      </div>
      <DialogFooter className="mt-0 px-6 pt-3 pb-6">
        <Button variant="outline" disabled={isSubmitting} onClick={onClose}>
          Cancel
        </Button>
        <Button disabled={!summary} working={isSubmitting} onClick={submit}>
          <SquareCheck />
          {isSubmitting ? 'Submitting...' : 'Submit & Check Out'}
        </Button>
      </DialogFooter>
      {isSubmitting && (
        <Waiting text="Submitting your summary..." className="absolute inset-0 bg-surface/90" />
      )}
    </Dialog>
  );
}
