import { useEffect, useRef, useState } from 'react';
import { apiErrorText, extractValidationErrors, type RequestError } from '../request';
import { toast } from '../toast';

/** What is wrong with one field of a form. */
export class FieldFault extends Error {
  readonly field: string;

  constructor(field: string, text: string) {
    super(text);
    this.field = field;
  }
}

interface Fault {
  text: string;
  /** The form says it below this field. */
  field?: string;
}

function faultOf(failure: Error, fields: readonly string[], otherwise: string): Fault {
  if (failure instanceof FieldFault) return { field: failure.field, text: failure.message };
  const found = extractValidationErrors((failure as Partial<RequestError>).response?.data) ?? {};
  const field = fields.find((name) => found[name]?.[0]);
  const text = field ? found[field]?.[0] : Object.values(found).flat()[0];
  return { field, text: text || apiErrorText(failure, otherwise) };
}

/**
 * Submits a form. What the server says of one of the `fields`, by its names for them, is that field's `errorOf`; any other
 * failure is the form's `error`, or a toast under the title when the form is gone by then. The title stands for the reason
 * where nobody gives one.
 */
export function useSubmit(failureTitle: string, fields: readonly string[] = []) {
  const [submitting, setSubmitting] = useState(false);
  const [fault, setFault] = useState<Fault>();
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  /** Returns whether it was done and the form is still there to be closed. */
  async function submit(send: () => Promise<void>): Promise<boolean> {
    setFault(undefined);
    setSubmitting(true);
    try {
      await send();
      return isShown.current;
    } catch (failure) {
      const fault = faultOf(failure as Error, fields, failureTitle);
      if (isShown.current) setFault(fault);
      else toast.error(failureTitle, fault.text);
      return false;
    } finally {
      setSubmitting(false);
    }
  }

  return {
    submitting,
    error: fault && !fault.field ? fault.text : '',
    errorOf: (field: string) => fault?.field === field && fault.text,
    submit,
  };
}
