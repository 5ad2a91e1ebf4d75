import { CircleX, SquareCheck, TriangleAlert } from 'lucide-react';
import { Suspense, useState } from 'react';
import { Button, cn, Dialog, DialogFooter, DialogText, DialogTitle, DotSpinner } from '../../core/controls';
import { onDemand } from '../../core/on-demand';
import { PanelNote } from '../home/Panel';

const SummaryEditor = onDemand(async () => (await import('./SummaryEditor')).SummaryEditor, { ahead: true });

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

interface UnknownSummaryProps {
  isLoading: boolean;
  onRetry(): void;
  onWriteAnew(): void;
}

/** Whatever was submitted today must not be replaced unseen; nor may anybody be kept from going home. */
function UnknownSummary({ isLoading, onRetry, onWriteAnew }: UnknownSummaryProps) {
  if (isLoading) return <Waiting text="Loading your summary..." className="h-80" />;
  return (
    <div className="flex h-80">
      <PanelNote
        failed
        Icon={TriangleAlert}
        title="Couldn’t load today’s summary"
        text="If you have submitted one today, a new one takes its place."
      >
        <Button variant="outline" onClick={onRetry}>
          Retry
        </Button>
        <Button variant="quiet" onClick={onWriteAnew}>
          Write a new one
        </Button>
      </PanelNote>
    </div>
  );
}

interface CheckoutPopupProps {
  /** What the editor begins with, as HTML, what was submitted so far, and an older draft to offer. */
  begin: { html: string; submitted: string; older?: string };
  /** Given while nobody knows whether a summary was submitted today. */
  unknown: Pick<UnknownSummaryProps, 'isLoading' | 'onRetry'> | false;
  /** Told the text at each change of it. */
  onChange(html: string): void;
  onOffer(html: string | undefined): void;
  onClose(): void;
  /** Checks out with the summary; a failure's message is shown. */
  onSubmit(html: string): Promise<void>;
}

/** Asks for the summary of the day that ends. */
export function CheckoutPopup({ begin, unknown, onChange, onOffer, onClose, onSubmit }: CheckoutPopupProps) {
  const [isAnew, setAnew] = useState(false);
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
      {/* Only the text itself scrolls. Below it there is room for the focus ring of the last button. */}
      <div className="flex min-h-0 flex-col px-6 pb-1">
        {unknown && !isAnew ? (
          <UnknownSummary {...unknown} onWriteAnew={() => setAnew(true)} />
        ) : (
          <Suspense fallback={<Waiting text="Loading your summary..." className="h-80" />}>
            <SummaryEditor {...begin} onChange={change} onOffer={onOffer} onProblem={setProblem} />
          </Suspense>
        )}
        {problem && (
          <p
            role="alert"
            title={problem}
            className="mt-3 flex shrink-0 gap-2 rounded-md bg-danger-tint px-3 py-2 text-sm text-danger-ink"
          >
            <CircleX className="mt-0.5" />
            <span className="line-clamp-4 wrap-anywhere">{problem}</span>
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
