/*
 * Lets the employee tick chats and sends one message on to them, with a caption if wanted.
 * Caption, ticks and the record of a sending live in a kept form of this message, and `send` gets
 * a callback that writes the record there. After a lost answer a later dialog can thus find out
 * whether the message has arrived, instead of forwarding it twice. Success and "Cancel" forget the
 * form.
 */
import { Forward, Hash } from 'lucide-react';
import { useState } from 'react';
import {
  Button,
  Dialog,
  DialogClose,
  DialogFooter,
  FieldError,
  Form,
  PickList,
  TextArea,
} from '../../../core/controls';
import { AvatarWithFallback } from '../../../core/images';
import { PersonName } from '../../../core/people';
import { useKeptForm } from '../../../core/session/use-kept-form';
import type { SentForwarding } from '../../data/forwarding';
import { MAX_FORWARD_TARGETS } from '../../data/requests/messages';
import { DialogHead } from './DialogHead';
import { type ForwardChoice, forwardingOf, targetOf } from './forwarding';
import { useDialogAction } from './use-dialog-action';

interface ForwardMessageDialogProps {
  messageId: number;
  messagePreview: string;
  /** Where the employee may write: the colleagues first, then the channels. */
  choices: readonly ForwardChoice[];
  onClose(): void;
}

/**
 * A colleague and a channel may have the same id, so the type in front keeps their keys apart.
 */
const keyOf = ({ type, id }: ForwardChoice) => `${type} ${id}`;

interface ForwardForm {
  caption: string;
  /**
   * Keys of the choices, in the order in which they were ticked.
   */
  selected: readonly string[];
  sent?: SentForwarding;
}

const beginForward = (): ForwardForm => ({ caption: '', selected: [] });
/**
 * Ticks alone are not worth keeping. A sending is, even without a caption, because its outcome may
 * still be open.
 */
const isBegun = ({ caption, sent }: ForwardForm) => caption.trim() !== '' || sent !== undefined;

export function ForwardMessageDialog({
  messageId,
  messagePreview,
  choices,
  onClose,
}: ForwardMessageDialogProps) {
  const kept = useKeptForm(`forward_${messageId}`, beginForward, isBegun);
  const { caption, selected, sent } = kept.form;
  // Made once per mount, from the record that an earlier dialog may have left.
  const [send] = useState(() => forwardingOf(messageId, sent, (sent) => kept.change({ sent })));
  const { isBusy, error, perform, closeUnlessBusy } = useDialogAction(
    "Couldn't forward the message. Please try again.",
    onClose,
  );

  // At `MAX_FORWARD_TARGETS` the list disables the chats that are not ticked; a ticked one stays
  // enabled, so that it can be taken back.
  const isSelected = (choice: ForwardChoice) => selected.includes(keyOf(choice));
  const toggle = (key: string) =>
    kept.change({
      selected: selected.includes(key) ? selected.filter((other) => other !== key) : [...selected, key],
    });

  // Goes by the ticks and not by what the search shows, so a chat that is hidden by now still gets
  // the message. The targets keep the order of ticking.
  function forward(): void {
    // A chat may have gone since it was chosen.
    const chosen = selected.flatMap((key) => choices.filter((choice) => keyOf(choice) === key));
    void perform(async () => {
      // A caption of nothing but spaces is passed as undefined, not as an empty text.
      await send(chosen.map(targetOf), caption.trim() || undefined);
      // Not reached after a failure, so caption and ticks stay for another try.
      kept.forget();
    });
  }

  // Unlike closing the dialog, this also drops the caption, the ticks and the record of a sending.
  function giveUp(): void {
    kept.forget();
    onClose();
  }

  return (
    <Dialog open onClose={closeUnlessBusy}>
      <DialogHead
        icon={<Forward className="size-4.5" />}
        title="Forward to"
        text={<span className="block truncate italic">{messagePreview}</span>}
        className="pr-8"
      />
      <div className="mt-4 mb-2">
        <PickList
          inDialog
          label="Chats"
          items={choices}
          keyOf={keyOf}
          nameOf={({ name }) => name}
          sectionOf={({ type }) => (type === 'dm' ? 'Direct messages' : 'Channels')}
          rowHeight={44}
          most={6.5}
          searchLabel="Search chats..."
          nothing={() => 'No chats found'}
          disabled={isBusy}
          isChosen={isSelected}
          isDisabled={(choice) => !isSelected(choice) && selected.length >= MAX_FORWARD_TARGETS}
          onChoose={(choice) => toggle(keyOf(choice))}
          picture={(choice) =>
            choice.type === 'dm' ? (
              <AvatarWithFallback src={choice.avatar} name={choice.name} size={32} radius={16} />
            ) : (
              <span className="grid size-8 shrink-0 place-items-center rounded-full bg-ground text-quiet">
                <Hash className="size-4" />
              </span>
            )
          }
        >
          {(choice) =>
            choice.type === 'dm' ? (
              <PersonName id={choice.employeeId} name={choice.name} />
            ) : (
              <span className="truncate">{choice.name}</span>
            )
          }
        </PickList>
      </div>
      <Form onSubmit={forward} className="-mx-6 border-t border-line px-6 pt-4">
        <TextArea
          grows
          className="max-h-40"
          value={caption}
          maxLength={5000}
          disabled={isBusy}
          placeholder="Add a message (optional)"
          aria-label="Add a message (optional)"
          onChange={(event) => kept.change({ caption: event.currentTarget.value })}
          onKeyDown={(event) => {
            // Enter sends, while Shift with Enter is left to the field and begins a new line.
            if (event.key !== 'Enter' || event.shiftKey) return;
            // Comes before the look at the ticks, so that Enter adds no line when nothing is
            // ticked either.
            event.preventDefault();
            // Runs the submit handler of the form, just as the button does.
            if (selected.length > 0) event.currentTarget.form?.requestSubmit();
          }}
        />
        {error && <FieldError>{error}</FieldError>}
        <DialogFooter className="mt-3 items-center">
          <span className="min-w-0 flex-1 truncate text-sm text-faint" aria-live="polite">
            {selected.length > 0 ? `${selected.length} selected` : 'Select at least one chat'}
          </span>
          <Button variant="outline" disabled={isBusy} onClick={giveUp}>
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
