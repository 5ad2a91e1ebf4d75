import { ChevronRight } from 'lucide-react';
import {
  createContext,
  type KeyboardEvent,
  type ReactNode,
  use,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { Button, confirmDialog, Dialog, DialogClose, DialogTitle } from '../../core/controls';
import { COMMAND_CAP } from '../../core/window/command-key';
import { orWriteOn } from '../../core/window/leaving';
import { giveTyped } from '../../core/window/typed-ahead';

interface ComposerDialogProps {
  open: boolean;
  onClose(): void;
  /** A `ComposerForm`. It begins anew at each opening. */
  children: ReactNode;
}

/** Drops the words that are written. */
type Discard = () => void;

/** Tells the dialog how to drop what is written, while there is anything that closing it would lose. */
const TellWritten = createContext<(discard: { run: Discard } | undefined) => void>(() => {});

const QUESTION = {
  title: 'Discard what you have written?',
  text: 'It is not saved yet.',
  action: 'Discard',
  danger: true,
};

/** A dialog in which something new is written. Its upper edge stays where it is while the text grows. */
export function ComposerDialog({ onClose, children, ...rest }: ComposerDialogProps) {
  const [written, setWritten] = useState<{ run: Discard }>();
  async function close(): Promise<void> {
    if (written && !(await orWriteOn(confirmDialog(QUESTION)))) return;
    written?.run();
    onClose();
  }
  return (
    <Dialog
      {...rest}
      // Whoever is led elsewhere finds what is written at the next opening.
      onClose={(isLed) => (isLed ? onClose() : void close())}
      className="card-in mt-[calc(12vh-24px)] max-w-180 self-start p-0"
    >
      <TellWritten value={setWritten}>{children}</TellWritten>
    </Dialog>
  );
}

interface ComposerFormProps {
  title: string;
  /** Where the new thing belongs, or what it will be called. */
  badge?: ReactNode;
  /** What went wrong, in one line. */
  error?: string;
  /** The action, on its button. */
  action: string;
  submitting: boolean;
  onSubmit(): void;
  /** Told that somebody begins the next one while this one is being made, by the key that opens its form. */
  onNext?(): void;
  /** The words that nobody wants to write again, and what drops them. */
  written: string;
  onDiscard(): void;
  children: ReactNode;
}

export function ComposerForm({
  title,
  badge,
  error,
  action,
  submitting,
  onSubmit,
  onNext,
  written,
  onDiscard,
  children,
}: ComposerFormProps) {
  const tellWritten = use(TellWritten);
  const discard = useEffectEvent(onDiscard);
  // What is under way is lost only when it is refused, and is kept until then.
  const isLost = written.trim() !== '' && !submitting;
  useEffect(() => {
    tellWritten(isLost ? { run: () => discard() } : undefined);
    return () => tellWritten(undefined);
  }, [isLost, tellWritten]);

  // Whoever opened it may have begun to type.
  useEffect(() => giveTyped(), []);

  const form = useRef<HTMLDivElement>(null);
  const sent = useRef('');
  function submit(): void {
    if (submitting) return;
    sent.current = written;
    onSubmit();
    // Whoever is asked for its name, which is the first field, writes it at once.
    const name = form.current?.querySelector('input');
    if (name?.value.trim() === '') name.focus();
  }
  function pressKey(event: KeyboardEvent<HTMLElement>): void {
    const isCommand = event.ctrlKey || event.metaKey;
    // Whoever writes on in what was sent begins with a blank, or a sign.
    if (onNext && submitting && written === sent.current && event.key === 'c' && !isCommand) {
      event.preventDefault();
      onNext();
      return;
    }
    // A picker stands on top of the dialog, and its keys are its own.
    const isInside = event.currentTarget.contains(event.target as Element);
    if (!isInside || event.key !== 'Enter' || !isCommand) return;
    event.preventDefault();
    if (!event.repeat) submit();
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a key that works anywhere in it
    <div ref={form} onKeyDown={pressKey}>
      <DialogTitle className="flex h-12 items-center gap-1.5 pr-12 pl-5 text-sm font-normal text-quiet">
        {badge && (
          <>
            <span className="inline-flex h-5.5 min-w-0 items-center gap-1 rounded-sm bg-ground px-1.5 text-xs font-medium">
              {badge}
            </span>
            <ChevronRight className="size-3.5 text-mute" />
          </>
        )}
        <span className="shrink-0">{title}</span>
      </DialogTitle>
      {children}
      <footer className="flex items-center gap-3 border-t border-line py-3 pr-3 pl-5">
        {error ? (
          <p role="alert" title={error} className="min-w-0 flex-1 truncate text-xs text-danger-ink">
            {error}
          </p>
        ) : (
          <p className="min-w-0 flex-1 truncate text-xs text-faint select-none">{`${COMMAND_CAP} Enter to create`}</p>
        )}
        <Button onClick={submit} working={submitting}>
          {submitting ? 'Creating…' : action}
        </Button>
      </footer>
      <DialogClose className="absolute top-2 right-2.5" />
    </div>
  );
}
