import { CircleAlert } from 'lucide-react';
import {
  type ComponentProps,
  createContext,
  type FormEvent,
  type ReactNode,
  useContext,
  useEffect,
  useId,
  useRef,
  useState,
} from 'react';
import { cn } from './cn';

interface FieldErrorProps extends ComponentProps<'p'> {
  children: ReactNode;
}

/** What is wrong with the field above it. */
export function FieldError({ className, children, ...rest }: FieldErrorProps) {
  return (
    <p
      role="alert"
      {...rest}
      className={cn('mt-1.5 flex items-center gap-1.5 text-xs text-danger-ink', className)}
    >
      <CircleAlert className="size-3.5" />
      <span className="min-w-0 wrap-anywhere">{children}</span>
    </p>
  );
}

/** The name of the error that stands below the control. */
const ErrorId = createContext<string | undefined>(undefined);

/** What a control says of itself to a screen reader while something is wrong with it. */
export function useProblem(): Pick<ComponentProps<'input'>, 'aria-invalid' | 'aria-describedby'> {
  const id = useContext(ErrorId);
  return id ? { 'aria-invalid': true, 'aria-describedby': id } : {};
}

function problemOf({ type, validity, validationMessage }: HTMLInputElement): string {
  if (validity.valueMissing) return 'Please fill this in.';
  if (validity.typeMismatch && type === 'email') return 'Enter a full email address, like name@company.com.';
  return validationMessage;
}

/** Shows what is wrong with the control inside below it: what the caller says, else what a `Form` has found. */
export function Checked({ error, children }: { error?: ReactNode; children: ReactNode }) {
  const id = useId();
  const [found, setFound] = useState('');
  const problem = error || found;
  return (
    <ErrorId value={problem ? id : undefined}>
      <div
        onInvalidCapture={(event) => {
          event.preventDefault();
          setFound(problemOf(event.target as HTMLInputElement));
        }}
        onInput={() => setFound('')}
      >
        {children}
      </div>
      {problem && <FieldError id={id}>{problem}</FieldError>}
    </ErrorId>
  );
}

function lead(field: HTMLElement | null): boolean {
  field?.scrollIntoView({ block: 'center' });
  field?.focus({ preventScroll: true });
  return field !== null;
}

interface FormProps extends Omit<ComponentProps<'form'>, 'onSubmit'> {
  onSubmit(): void;
}

/**
 * A form whose fields say below themselves what is wrong, those that are `required` included. When it is refused, also
 * by an answer that comes later, the first of them takes the focus.
 */
export function Form({ onSubmit, onInput, ...rest }: FormProps) {
  /** The form, once it is sent and for as long as nothing is changed in it. */
  const sent = useRef<HTMLFormElement>(null);

  useEffect(() => {
    if (sent.current && lead(sent.current.querySelector('[aria-invalid=true]'))) sent.current = null;
  });

  function submit(event: FormEvent<HTMLFormElement>): void {
    event.preventDefault();
    // A form in a popover is not part of the one in whose code it stands.
    event.stopPropagation();
    const { currentTarget } = event;
    if (!currentTarget.checkValidity())
      return void lead(currentTarget.querySelector(':invalid:not(fieldset)'));
    sent.current = currentTarget;
    onSubmit();
  }

  return (
    <form
      noValidate
      {...rest}
      onSubmit={submit}
      onInput={(event) => {
        sent.current = null;
        onInput?.(event);
      }}
    />
  );
}
