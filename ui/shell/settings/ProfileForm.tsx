/*
 * Lets the employee change picture, name and tagline. The form keeps only what differs from the
 * profile, so fields nobody touched go on following it. Typing passes through write, which also
 * remembers the tagline the edit began from; save compares that with a freshly read profile before
 * it replaces anything. After saving, the draft is marked as saved rather than emptied.
 */
import { type ChangeEvent, useRef } from 'react';
import { Button, Field, FieldError, Form, Input } from '../../core/controls';
import { FieldFault, useSubmit } from '../../core/controls/use-submit';
import { AvatarWithFallback } from '../../core/images';
import { sessionToken } from '../../core/request';
import { changeProfile, getProfileApi, useAuthContext } from '../../core/session';
import { useKeptForm } from '../../core/session/use-kept-form';
import { toast } from '../../core/toast';
import { usePictureEditor } from '../picture/use-picture-editor';

function ProfilePicture() {
  const { employee, profileData } = useAuthContext();
  const { choosePicture, pictureEditor } = usePictureEditor();
  return (
    <div className="flex items-center gap-4">
      <AvatarWithFallback
        src={profileData?.employee.profile_image}
        name={employee?.name}
        size={64}
        radius={12}
      />
      <div>
        <Button variant="outline" onClick={choosePicture}>
          Change picture
        </Button>
        <p className="mt-1.5 text-xs text-faint">JPEG, PNG or WebP, up to 10 MB</p>
      </div>
      {pictureEditor}
    </div>
  );
}

const FIELDS = ['name', 'profile_tagline'] as const;

/** What differs from the profile. */
type Typed = {
  /**
   * A missing field means that it is as in the profile; an empty string means that the employee
   * has cleared it.
   */
  [field in (typeof FIELDS)[number]]?: string;
} & {
  /** The tagline in whose place another is written. */
  former?: string;
  /** Only the blanks around it are not in the profile: whoever writes on goes on behind them. */
  isSaved?: boolean;
};

/**
 * Tells useKeptForm whether the form holds anything unsaved. Once saved, a draft no longer counts,
 * even if its fields are still filled.
 */
const isWritten = (typed: Typed): boolean =>
  !typed.isSaved && FIELDS.some((field) => typed[field] !== undefined);

export function ProfileForm() {
  const { employee, profileData } = useAuthContext();
  const { form: typed, change, setForm } = useKeptForm<Typed>('profile', () => ({}), isWritten);
  const { submitting, error, errorOf, submit } = useSubmit('Couldn’t save your profile', FIELDS);

  /** The tagline that was sent last. Where its answer was lost, it may stand there all the same. */
  const sent = useRef<string>(undefined);

  // A missing profile counts as empty text, so that the comparisons below need no case for it.
  const saved = { name: employee?.name ?? '', profile_tagline: profileData?.employee.profile_tagline ?? '' };
  function shown(field: keyof typeof saved): string {
    // After saving 'Ines ' the profile holds 'Ines': trimmed they agree, and the blank stays for
    // whoever types on. If the server kept something else, that is shown instead.
    const text = typed[field] ?? saved[field];
    // The server may have written it in another way.
    return typed.isSaved && text.trim() !== saved[field] ? saved[field] : text;
  }
  const fields = { name: shown('name'), profile_tagline: shown('profile_tagline') };
  // Compared without outer blanks, as they are cut off before sending: 'Ines ' is no change from
  // 'Ines'.
  const isChanged = (field: keyof typeof saved) => fields[field].trim() !== saved[field];
  const hasChanges = isChanged('name') || isChanged('profile_tagline');
  const write =
    (field: keyof typeof saved) =>
    ({ currentTarget: { value } }: ChangeEvent<HTMLInputElement>) =>
      setForm((now) => {
        // Typing after a save starts a new draft, so that the differences already saved are not
        // carried along.
        const begun = now.isSaved ? {} : now;
        // With 'Hi' saved, the first key finds the tagline unchanged and notes 'Hi' as former. At
        // the next key the draft is 'Hi!', so former stays 'Hi', even if the profile has changed
        // meanwhile.
        const tagline = begun.profile_tagline?.trim() ?? saved.profile_tagline;
        return {
          ...begun,
          [field]: value === saved[field] ? undefined : value,
          // It may have been saved after this form was left.
          former: tagline === saved.profile_tagline ? tagline : begun.former,
        };
      });

  /** What was saved in another window meanwhile is not replaced unseen. */
  async function lookForOther(tagline: string): Promise<void> {
    // Read anew, as the profile in memory may not know of the other window. If the reading fails,
    // the save goes on without this comparison.
    const answer = await getProfileApi(sessionToken() ?? '', true).catch(() => undefined);
    const other = answer?.data.employee.profile_tagline ?? '';
    // Three taglines are no surprise: the one the edit began from, the one this form sent last,
    // and the one about to be saved. If 'A' was sent and its answer lost, finding 'A' there must
    // not look like somebody else's change.
    if (!answer || [typed.former, sent.current, tagline].includes(other)) return;
    // The other tagline becomes the former one, so the message appears once and a second save goes
    // through, unless it has changed yet again.
    change({ former: other });
    const text = `Changed elsewhere meanwhile to “${other}”. Save again to replace it.`;
    throw new FieldFault('profile_tagline', text);
  }

  function save(): void {
    void submit(async () => {
      if (isChanged('profile_tagline')) {
        await lookForOther(fields.profile_tagline.trim());
        // Noted before the request, because a request that fails may still have been carried out.
        sent.current = fields.profile_tagline.trim();
      }
      await changeProfile({
        ...(isChanged('name') && { name: fields.name.trim() }),
        ...(isChanged('profile_tagline') && { profile_tagline: fields.profile_tagline.trim() }),
      });
      // The same object means that nothing was typed while the request ran. Otherwise the newer
      // text stays as an unsaved draft, and the tagline just sent becomes the one it replaces.
      setForm((now) =>
        now === typed ? { ...now, isSaved: true } : { ...now, former: fields.profile_tagline.trim() },
      );
      toast.success('Your profile is saved');
    });
  }

  return (
    <>
      <ProfilePicture />
      <Form onSubmit={save} className="mt-6 max-w-100 space-y-4">
        <Field label="Name" error={errorOf('name')}>
          <Input dense autoComplete="name" value={fields.name} onChange={write('name')} />
        </Field>
        <Field label="Tagline" error={errorOf('profile_tagline')}>
          <Input
            dense
            autoComplete="off"
            placeholder="What colleagues should know about you"
            value={fields.profile_tagline}
            onChange={write('profile_tagline')}
          />
        </Field>
        {error && <FieldError>{error}</FieldError>}
        <div className="flex gap-2">
          <Button type="submit" working={submitting} disabled={!fields.name.trim() || !hasChanges}>
            Save
          </Button>
          {hasChanges && (
            <Button variant="outline" disabled={submitting} onClick={() => setForm({})}>
              Cancel
            </Button>
          )}
        </div>
      </Form>
    </>
  );
}
