import { useRef, useState } from 'react';
import { createRoot } from 'react-dom/client';
import {
  AlertDialog,
  AlertDialogCancel,
  AlertDialogContent,
  AlertDialogDescription,
  AlertDialogFooter,
  AlertDialogHeader,
  AlertDialogTitle,
} from './AlertDialog';
import { Button } from './Button';
import { focusPanel } from './Dialog';
import { Input } from './Fields';

interface Question {
  title: string;
  text?: string;
  /** The action, named by its verb. */
  action: string;
}

interface Confirmed extends Question {
  danger?: boolean;
  /** Nobody has asked for it: a key that was meant for the text below presses nothing. */
  unasked?: boolean;
}

interface AskedProps {
  question: Confirmed & { value?: string; placeholder?: string; other?: string };
  kind: 'alert' | 'confirm' | 'prompt';
  /** Null when the person turned away from the question. */
  onAnswer(answer: string | null): void;
}

/** No text that somebody types. */
const OTHER = '\0other';

function Asked({ question, kind, onAnswer }: AskedProps) {
  const [value, setValue] = useState(question.value ?? '');
  const field = useRef<HTMLInputElement>(null);
  return (
    <AlertDialog open onOpenChange={() => onAnswer(null)}>
      <AlertDialogContent
        {...(!question.text && { 'aria-describedby': undefined })}
        onOpenAutoFocus={(event) => {
          if (question.unasked) focusPanel(event);
          if (!field.current) return;
          // The kit would give the focus to the button that cancels.
          event.preventDefault();
          field.current.focus();
          field.current.select();
        }}
      >
        <form
          onSubmit={(event) => {
            event.preventDefault();
            onAnswer(value);
          }}
        >
          <AlertDialogHeader>
            <AlertDialogTitle>{question.title}</AlertDialogTitle>
            {question.text && <AlertDialogDescription>{question.text}</AlertDialogDescription>}
          </AlertDialogHeader>
          {kind === 'prompt' && (
            <Input
              ref={field}
              aria-label={question.title}
              value={value}
              onChange={(event) => setValue(event.currentTarget.value)}
              placeholder={question.placeholder}
              className="mt-4"
            />
          )}
          <AlertDialogFooter>
            {kind === 'alert' ? (
              <AlertDialogCancel variant="primary">{question.action}</AlertDialogCancel>
            ) : (
              <>
                <AlertDialogCancel>Cancel</AlertDialogCancel>
                {question.other && (
                  <Button variant="outline" onClick={() => onAnswer(OTHER)}>
                    {question.other}
                  </Button>
                )}
                <Button type="submit" variant={question.danger ? 'danger' : 'primary'}>
                  {question.action}
                </Button>
              </>
            )}
          </AlertDialogFooter>
        </form>
      </AlertDialogContent>
    </AlertDialog>
  );
}

let asked = 0;

/** The question gets a root of its own beside the page's, so that plain modules can ask as well. */
function openDialog(question: AskedProps['question'], kind: AskedProps['kind']): Promise<string | null> {
  return new Promise((resolve) => {
    asked += 1;
    const root = createRoot(document.createElement('div'), { identifierPrefix: `asked-${asked}-` });
    const onAnswer = (answer: string | null) => {
      root.unmount();
      resolve(answer);
    };
    root.render(<Asked question={question} kind={kind} onAnswer={onAnswer} />);
  });
}

/** Tells something that has to be noticed; settled once it was. */
export async function alertDialog({ action = 'OK', ...rest }: Partial<Question> & { title: string }) {
  await openDialog({ action, ...rest }, 'alert');
}

/** Whether the action is to be done. */
export async function confirmDialog(question: Confirmed): Promise<boolean> {
  return (await openDialog(question, 'confirm')) !== null;
}

/** Which of two actions is to be done; null for neither. */
export async function chooseDialog(question: Question & { danger?: boolean; other: string }) {
  const answer = await openDialog(question, 'confirm');
  return answer === null ? null : answer === OTHER ? 'other' : 'action';
}

/** The text given, which may be empty, or null when the question was cancelled. */
export function promptDialog({
  action = 'OK',
  ...rest
}: Partial<Question> & { title: string; value?: string; placeholder?: string }): Promise<string | null> {
  return openDialog({ action, ...rest }, 'prompt');
}
