import { Forward, Hash } from 'lucide-react';
import { useState } from 'react';
import {
  Button,
  Checkbox,
  Dialog,
  DialogClose,
  DialogFooter,
  FieldError,
  Form,
  Input,
  SearchField,
  VirtualList,
} from '../../../core/controls';
import { AvatarWithFallback } from '../../../core/images';
import { PersonName } from '../../../core/people';
import { holdsWords } from '../../../core/text';
import { MAX_FORWARD_TARGETS } from '../../data/requests/messages';
import { DialogHead } from './DialogHead';
import { type ForwardChoice, targetOf } from './forwarding';
import { useDeed } from './use-deed';

interface ForwardMessageDialogProps {
  messagePreview: string;
  /** Where the employee may write: the colleagues first, then the channels. */
  choices: readonly ForwardChoice[];
  onForward(targets: ReturnType<typeof targetOf>[], caption?: string): Promise<unknown>;
  onClose(): void;
}

const keyOf = (choice: ForwardChoice | string) =>
  typeof choice === 'string' ? choice : `${choice.type} ${choice.id}`;

export function ForwardMessageDialog({
  messagePreview,
  choices,
  onForward,
  onClose,
}: ForwardMessageDialogProps) {
  const [search, setSearch] = useState('');
  const [caption, setCaption] = useState('');
  const [selected, setSelected] = useState<readonly string[]>([]);
  const { isBusy, error, perform, closeUnlessBusy } = useDeed(
    "Couldn't forward the message. Please try again.",
    onClose,
  );

  const found = choices.filter(({ name }) => holdsWords(name, search.trim()));
  const section = (title: string, type: ForwardChoice['type']) => {
    const entries = found.filter((choice) => choice.type === type);
    return entries.length > 0 ? [title, ...entries] : [];
  };
  const rows = [...section('Direct messages', 'dm'), ...section('Channels', 'group')];
  const toggle = (key: string) =>
    setSelected(selected.includes(key) ? selected.filter((other) => other !== key) : [...selected, key]);

  function forward(): void {
    // A chat may have gone since it was chosen.
    const chosen = selected.flatMap((key) => choices.filter((choice) => keyOf(choice) === key));
    void perform(() => onForward(chosen.map(targetOf), caption.trim() || undefined));
  }

  return (
    <Dialog open onClose={closeUnlessBusy}>
      <DialogHead
        icon={<Forward className="size-4.5" />}
        title="Forward to"
        text={<span className="block truncate italic">{messagePreview}</span>}
        className="pr-8"
      />
      <SearchField
        autoFocus
        value={search}
        onChange={setSearch}
        disabled={isBusy}
        placeholder="Search chats..."
        aria-label="Search chats..."
        className="mt-4"
      />
      <div className="-mx-2 mt-2 flex h-72">
        {rows.length === 0 ? (
          <p className="m-auto text-base text-faint">No chats found</p>
        ) : (
          <VirtualList items={rows} keyOf={keyOf} estimatedHeight={44}>
            {(row) => {
              if (typeof row === 'string')
                return <h3 className="px-2 pt-2 pb-1 text-xs font-medium text-faint">{row}</h3>;
              const isSelected = selected.includes(keyOf(row));
              return (
                <Checkbox
                  checked={isSelected}
                  disabled={isBusy || (!isSelected && selected.length >= MAX_FORWARD_TARGETS)}
                  onChange={() => toggle(keyOf(row))}
                  className="h-11 gap-3 rounded-md px-2 text-base transition-colors hover:bg-hover has-disabled:pointer-events-none has-disabled:opacity-50"
                >
                  {row.type === 'dm' ? (
                    <AvatarWithFallback src={row.avatar} name={row.name} size={32} radius={16} />
                  ) : (
                    <span className="grid size-8 shrink-0 place-items-center rounded-full bg-ground text-quiet">
                      <Hash className="size-4" />
                    </span>
                  )}
                  {row.type === 'dm' ? (
                    <PersonName id={row.employeeId} name={row.name} />
                  ) : (
                    <span className="min-w-0 flex-1 truncate">{row.name}</span>
                  )}
                </Checkbox>
              );
            }}
          </VirtualList>
        )}
      </div>
      <Form onSubmit={forward} className="-mx-6 border-t border-line px-6 pt-4">
        <Input
          dense
          value={caption}
          maxLength={5000}
          disabled={isBusy}
          placeholder="Add a message (optional)"
          aria-label="Add a message (optional)"
          onChange={(event) => setCaption(event.currentTarget.value)}
        />
        {error && <FieldError>{error}</FieldError>}
        <DialogFooter className="mt-3 items-center">
          <span className="min-w-0 flex-1 truncate text-sm text-faint" aria-live="polite">
            {selected.length > 0 ? `${selected.length} selected` : 'Select at least one chat'}
          </span>
          <Button variant="outline" disabled={isBusy} onClick={onClose}>
            Cancel
          </Button>
          <Button type="submit" disabled={selected.length === 0} working={isBusy}>
            {isBusy ? 'Forwarding...' : 'Forward'}
          </Button>
        </DialogFooter>
      </Form>
      <DialogClose className="absolute top-4.5 right-4" />
    </Dialog>
  );
}
