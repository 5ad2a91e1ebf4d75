/*
 * Leads through two steps, a name and then the members, and creates the channel at the end. What
 * is typed and picked lives in a kept form under `new_channel`, so it outlasts the dialog. What
 * `create` has sent is recorded in that form too, which lets a later dialog tell whether the
 * channel was made although the answer got lost. After a success the form is forgotten.
 */
import { Check, Pencil, Plus } from 'lucide-react';
import { useState } from 'react';
import {
  Button,
  Dialog,
  DialogClose,
  DialogFooter,
  DialogText,
  DialogTitle,
  FieldError,
  Form,
  IconButton,
  InlineRename,
  Input,
} from '../../../core/controls';
import { PeopleList, type PersonOption } from '../../../core/people';
import { useKeptForm } from '../../../core/session/use-kept-form';
import { channelCreation, isChannelMade, type SentChannel } from '../channel-operations';
import { ChosenPeople } from './ChosenPeople';
import { LONGEST_NAME } from './EditChannelModal';
import { useDialogAction } from './use-dialog-action';

const ROW = { height: 40, avatar: 24, most: 4 };

const SUBTITLE = 'Add Members and set channel details';

interface CreateChannelModalProps {
  /** Everybody but the employee. */
  people: readonly PersonOption[];
  onClose(): void;
}

interface ChannelForm {
  name: string;
  chosen: readonly PersonOption[];
  /**
   * Set once a creation has been sent. It stays through a failure, so that the next attempt knows
   * of the one before.
   */
  sent?: SentChannel;
}

const beginChannel = (): ChannelForm => ({ name: '', chosen: [] });
/**
 * Spaces alone are no beginning; one person picked is, even without a name.
 */
const isBegun = ({ name, chosen }: ChannelForm) => name.trim() !== '' || chosen.length > 0;

/**
 * One shape for both the request and the comparison in `isDone`. The name is trimmed in both, so a
 * space typed at its end makes no difference.
 */
const fieldsOf = ({ name, chosen }: ChannelForm) => ({
  name: name.trim(),
  members: chosen.map(({ id }) => id),
});

/**
 * The kept form is done with when the channel it has sent exists and nothing was changed since.
 * Sent as "weir" and now "weir 2", the texts differ and the form is still wanted. The order of the
 * members counts too, since the JSON is compared as text.
 */
const isDone = ({ sent, ...form }: ChannelForm) =>
  sent !== undefined && JSON.stringify(fieldsOf(form)) === JSON.stringify(sent.fields) && isChannelMade(sent);

/** Asks for the name first, then for the members. A channel may begin without any. */
export function CreateChannelModal({ people, onClose }: CreateChannelModalProps) {
  const { form, change, forget } = useKeptForm('new_channel', beginChannel, isBegun, isDone);
  // The initialiser runs once, so one `create` serves the whole life of the dialog, beginning with
  // what an earlier dialog may have sent.
  const [create] = useState(() => channelCreation(form.sent, (sent) => change({ sent })));
  const { name, chosen } = form;
  const setName = (name: string) => change({ name });
  const setChosen = (chosen: readonly PersonOption[]) => change({ chosen });
  // Not part of the kept form: a reopened dialog begins with the name again, already filled in.
  const [isNamed, setNamed] = useState(false);
  const { isBusy, error, perform, closeUnlessBusy } = useDialogAction(
    'Failed to create channel. Please try again.',
    onClose,
  );

  if (!isNamed)
    return (
      <Dialog open onClose={onClose}>
        <DialogTitle className="pr-8">Create Channel</DialogTitle>
        <DialogText className="mt-0.5">{SUBTITLE}</DialogText>
        <Form onSubmit={() => name.trim() && setNamed(true)}>
          <Input
            dense
            autoFocus
            value={name}
            maxLength={LONGEST_NAME}
            placeholder="Enter Channel Name"
            aria-label="Enter Channel Name"
            className="mt-5"
            onChange={(event) => setName(event.currentTarget.value)}
          />
          <DialogFooter>
            <Button type="submit" disabled={!name.trim()}>
              Next
            </Button>
          </DialogFooter>
        </Form>
        <DialogClose className="absolute top-4.5 right-4" />
      </Dialog>
    );

  return (
    <Dialog open onClose={closeUnlessBusy}>
      <NameAsTitle name={name.trim()} onRename={setName} />
      <DialogText className="mt-0">{SUBTITLE}</DialogText>
      <ChosenPeople
        people={chosen}
        onRemove={({ id }) => setChosen(chosen.filter((person) => person.id !== id))}
      />
      <div className="mt-5">
        <PeopleList
          inDialog
          people={people.filter(({ id }) => !chosen.some((person) => person.id === id))}
          row={ROW}
          searchLabel="Search employees..."
          onChoose={(person) => setChosen([...chosen, person])}
          nothing={(search) => (search.length > 1 ? 'No employees found' : '')}
          end={() => <Plus className="size-4 text-faint" />}
        />
      </div>
      {error && <FieldError className="mt-3">{error}</FieldError>}
      <DialogFooter>
        <Button
          working={isBusy}
          onClick={() =>
            void perform(async () => {
              // A rejection skips `forget`, so the name and the people are still there for the
              // next try.
              await create(fieldsOf(form));
              forget();
            })
          }
        >
          {isBusy ? 'Creating...' : 'Confirm Now'}
        </Button>
      </DialogFooter>
      <DialogClose className="absolute top-4.5 right-4" />
    </Dialog>
  );
}

interface NameAsTitleProps {
  name: string;
  onRename(name: string): void;
}

function NameAsTitle({ name, onRename }: NameAsTitleProps) {
  // Has three states: undefined before any editing or after the field was left without a key, true
  // while editing, false after a key has closed the field. With false the pencil button takes the
  // focus, so that the keyboard does not lose its place.
  const [isEditing, setEditing] = useState<boolean>();
  return (
    <div className="-mt-1.25 flex h-8 items-center gap-1 pr-8">
      <DialogTitle className={isEditing ? 'sr-only' : 'truncate'}>{name}</DialogTitle>
      {isEditing ? (
        <>
          <InlineRename
            label="Channel name"
            name={name}
            maxLength={LONGEST_NAME}
            onRename={onRename}
            onClose={(key) => setEditing(key ? false : undefined)}
            className="-ml-1.25 h-8 text-lg font-semibold"
          />
          {/* To press it is to leave the field, which ends the editing. */}
          <IconButton key="done" size="sm" label="Done" className="text-brand">
            <Check className="size-4" />
          </IconButton>
        </>
      ) : (
        <IconButton
          key="edit"
          size="sm"
          label="Edit name"
          autoFocus={isEditing === false}
          className="text-faint"
          onClick={() => setEditing(true)}
        >
          <Pencil className="size-3.5" />
        </IconButton>
      )}
    </div>
  );
}
