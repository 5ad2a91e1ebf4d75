/*
 * Lists the pinned messages of a chat as cards, each leading to its message and some offering to
 * unpin it. The pins and the action come from usePins; the list passes through pinnedOnce with the
 * id of the current user before it is drawn. Each card turns its pin into media parts, to find
 * words for a message that has none.
 */
import { MessageSquareText, Pin, PinOff } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../../../core/controls';
import { filesOf } from '../../data/records/files';
import { mediaOf } from '../../data/records/media';
import type { MediaParts } from '../../data/records/message';
import type { PinnedMessage } from '../../data/records/pin';
import { isSameId } from '../../data/records/sender';
import type { ChatId } from '../../data/state/chats';
import { pinnedOnce } from '../../data/state/pins';
import { me } from '../../data/store';
import { MarkdownMessage } from '../../messages/text/MarkdownMessage';
import type { GroupMember } from '../../messages/text/people';
import { usePins } from '../use-pins';
import { ListedMessage } from './ListedMessage';
import { NothingThere, TabPage, TabPanel } from './TabPanel';

interface PinnedMessagesPanelProps {
  chat: ChatId;
  members: readonly GroupMember[];
  onGoToMessage(id: string): void;
}

/** What the people of a chat keep at hand. */
export function PinnedMessagesPanel({ chat, members, onGoToMessage }: PinnedMessagesPanelProps) {
  // Both callbacks of a card are bound to the id of the message, while its key is the id of the
  // pin.
  const { pins, unpin } = usePins(chat);
  return (
    <TabPanel label="Pinned messages">
      {pins.length === 0 ? (
        <NothingThere
          icon={<Pin className="size-8" />}
          title="No pinned messages yet"
          text="Pin important messages from the message menu to find them here."
        />
      ) : (
        <TabPage>
          <div className="max-w-200">
            <h2 className="text-lg font-semibold">Pinned messages</h2>
            <ul className="mt-3 divide-y divide-line overflow-hidden rounded-lg border border-line">
              {pinnedOnce(pins, me()).map((pin) => (
                <PinCard
                  key={pin.id}
                  pin={pin}
                  members={members}
                  onView={() => onGoToMessage(pin.messageId)}
                  onUnpin={() => unpin(pin.messageId)}
                />
              ))}
            </ul>
          </div>
        </TabPage>
      )}
    </TabPanel>
  );
}

interface PinCardProps {
  pin: PinnedMessage;
  members: readonly GroupMember[];
  onView(): void;
  onUnpin(): Promise<void>;
}

function PinCard({ pin, members, onView, onUnpin }: PinCardProps) {
  // Kept by each card, so unpinning one message does not make the buttons of the others look busy.
  const [isLeaving, setLeaving] = useState(false);
  const { messageId, message, senderName, senderAvatar, timestamp, isEdited, pinnedById } = pin;
  const { type, fileUrl, attachments } = pin;
  // A pin has its file fields flat, so they are put into the shape that mediaOf takes, with the id
  // as a number.
  const media = mediaOf({ id: Number(messageId), type, file_url: fileUrl, attachments });
  // Unpin is offered only for one's own pins. A pin that does not say who made it counts as one's
  // own.
  const isOwn = pinnedById === undefined || isSameId(me(), pinnedById);

  // The button shows that it is working from the press until onUnpin is fulfilled.
  async function unpin(): Promise<void> {
    setLeaving(true);
    await onUnpin();
    setLeaving(false);
  }

  // The content takes no pointer, so a press on plain text reaches the button beneath, while links
  // in the text still answer. The actions come last and lie on top. A voice note is named as such
  // even if it has words; otherwise the trimmed words are shown, and a text of nothing but spaces
  // falls back to wordFor.
  return (
    <li className="group relative transition-colors hover:bg-sunken">
      {/* Below the words, so that what can be pressed in them still can. */}
      <button
        type="button"
        aria-label={`Show the message of ${senderName} in the chat`}
        onClick={onView}
        className="ring-inside absolute inset-0"
      />
      <div className="pointer-events-none relative py-4 pr-4 pl-5 [&_a]:pointer-events-auto">
        <ListedMessage
          message={{ name: senderName, avatar: senderAvatar, created_at: timestamp, is_edited: isEdited }}
          className="line-clamp-4"
        >
          <MarkdownMessage
            text={media.voiceNote ? '🎤 Voice Message' : message.trim() || wordFor(media)}
            groupMembers={members}
            currentUserId={me()}
          />
        </ListedMessage>
      </div>
      <div className="absolute top-1.5 right-3 flex rounded-lg bg-surface p-0.5 opacity-0 shadow-md group-focus-within:opacity-100 group-hover:opacity-100">
        <Button variant="quiet" size="sm" onClick={onView}>
          <MessageSquareText />
          View in chat
        </Button>
        {isOwn && (
          <Button variant="quiet" size="sm" working={isLeaving} onClick={unpin}>
            <PinOff />
            Unpin
          </Button>
        )}
      </div>
    </li>
  );
}

/** Stands for a message without words. */
function wordFor(media: MediaParts): string {
  // Only the first file decides: a photo followed by a document reads "Photo".
  const [file] = filesOf(media);
  if (!file) return 'Message content not available';
  // Any type besides these two has no entry here and becomes "File".
  return { image: 'Photo', video: 'Video' }[file.type] ?? 'File';
}
