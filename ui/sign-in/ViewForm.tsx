import { ArrowLeft } from 'lucide-react';
import { type ReactNode, useEffect, useRef } from 'react';
import { Button, DotSpinner, Form } from '../core/controls';
import { ErrorBox } from './fields';

interface ViewFormProps {
  title: string;
  text: ReactNode;
  error: string;
  /** A request runs: nothing can be changed until it is answered. */
  busy?: boolean;
  /** The view's own button; without a label it shows that the work goes on. */
  submit: string | null;
  ready: boolean;
  onSubmit(): void;
  back: string;
  onBack(): void;
  children: ReactNode;
}

/** A view of one question: what it is about, the fields, the action and the way back. Its first field has the focus. */
export function ViewForm(props: ViewFormProps) {
  const { title, text, error, busy = false, submit, ready, onSubmit, back, onBack, children } = props;
  const form = useRef<HTMLFormElement>(null);

  // Again after every answer: a field that was disabled has lost the focus.
  useEffect(() => {
    if (!busy) form.current?.querySelector('input')?.focus();
  }, [busy]);

  return (
    <Form ref={form} className="mt-7 flex min-h-0 flex-col" onSubmit={onSubmit}>
      <h1 className="text-lg font-semibold">{title}</h1>
      <div className="mt-1 space-y-1 text-sm wrap-anywhere text-quiet">{text}</div>
      <div className="mt-5 space-y-4">{children}</div>
      <ErrorBox>{error}</ErrorBox>
      {submit === null ? (
        <DotSpinner className="mt-6 h-10" />
      ) : (
        <Button type="submit" size="lg" className="mt-6 w-full" disabled={busy || !ready}>
          {submit}
        </Button>
      )}
      <Button variant="quiet" className="mt-3 -mb-3 self-center" disabled={busy} onClick={onBack}>
        <ArrowLeft />
        {back}
      </Button>
    </Form>
  );
}
