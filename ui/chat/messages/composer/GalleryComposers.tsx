/*
 * Renders the composer once for each sample draft, so that its states can be compared side by
 * side. The samples are put into the draft store under the keys that `ChatInput` derives from the
 * same `groupId`, and from there they are read like any other draft. Sending only logs to the
 * console.
 */
import { useState } from 'react';
import type { GroupMember } from '../text/people';
import { ChatInput } from './ChatInput';
import { type ComposerAttachment, changeDraft, draftKey } from './drafts';

const MEMBERS: GroupMember[] = [
  { id: 103, name: 'Owen Treharne' },
  { id: 105, name: 'Hana Sakamoto' },
  { id: 'agent:1', name: 'GPT', user_type: 'agent' },
];

/**
 * The name doubles as `id`, so names must differ within one draft. `given` is spread last and
 * overrides the defaults.
 */
const file = (name: string, given: Partial<ComposerAttachment> = {}): ComposerAttachment => ({
  id: name,
  name,
  type: 'file',
  uploadStatus: 'uploaded',
  keyPath: `VAVIRORORO/demo/${name}`,
  ...given,
});
const picture = (name: string) => file(name, { type: 'image' });
const uploading = { uploadStatus: 'uploading' } as const;

/**
 * The ten files exceed the eight chips of the strip by two, which brings out its "+2". The last
 * text has 17 × 300 = 5,100 characters.
 */
const DRAFTS: Record<string, { text?: string; attachments?: ComposerAttachment[] }> = {
  Empty: {},
  Formatted: {
    text: 'The **long ladder**, *not* the ~~short~~ one 👍\n- `offset = 4`\n- [the map](https://maps.tarnfield.com)\n> Who has it?',
  },
  'Nothing but emoji': { text: '👏 🎉 👏' },
  'Files on their way': {
    text: 'The rest from this morning, sorted by post.',
    attachments: [
      picture('van.svg'),
      picture('crane.svg'),
      { ...picture('staff.svg'), ...uploading },
      file('weir-from-above.mp4', { type: 'video', ...uploading }),
      file('route-and-crew.pdf'),
      file('permit.pdf', { uploadStatus: 'error' }),
      ...['a', 'b', 'c', 'd'].map((name) => file(`${name}.txt`)),
    ],
  },
  'A voice note': {
    text: 'It never was in the new one.',
    attachments: [file('voice_1.m4a', { type: 'voice', durationSeconds: 8 })],
  },
  'Too long': { text: 'A word too many. '.repeat(300) },
};

/** The field to write in, in all its states. */
export function GalleryComposers() {
  // A state initializer runs before the composers below first read their drafts, and not again on
  // later renders, which would overwrite what has been typed since.
  const [chats] = useState(() =>
    Object.entries(DRAFTS).map(([title, { text = '', attachments = [] }], index) => {
      // Counts down from -1, which leaves 0 for the offline composer, where `!groupId` disables
      // the field.
      const groupId = -1 - index;
      changeDraft(draftKey(null, groupId), () => ({ text, attachments }));
      return { title, groupId };
    }),
  );
  return (
    <div className="max-w-240 space-y-6">
      {[...chats, { title: 'Offline', groupId: 0 }].map(({ title, groupId }) => (
        <section key={title}>
          <h2 className="mb-1.5 text-xs text-faint">{title}</h2>
          <ChatInput
            groupId={groupId}
            groupMembers={MEMBERS}
            disabled={!groupId}
            placeholder="Message in #general"
            onSendMessage={console.log}
          />
        </section>
      ))}
    </div>
  );
}
