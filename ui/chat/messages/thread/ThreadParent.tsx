/*
 * Draws the head of an open thread: the message it hangs from, with sender, time, text, voice note
 * and files, and the control that closes it. The sender's id is first looked for among the agents
 * of the group, and the outcome decides whether a profile is looked up, what a click on the
 * picture does and whether presence has to be asked for. Name and picture come from the looked-up
 * profile where it has them, otherwise from the message. With `fullScreen` the way out is a button
 * above the message, and the text gets six lines instead of three.
 */
import { ArrowLeft, X } from 'lucide-react';
import type { Id } from '../../../../bridge';
import { Avatar, cn, IconButton } from '../../../core/controls';
import { useImageUrl, useProfileLookup } from '../../../core/images';
import { type ChatMessage, formatTime } from '../../data/records';
import { filesOf } from '../../data/records/files';
import { isSameId } from '../../data/records/sender';
import { AttachmentGrid } from '../attachments/AttachmentGrid';
import { allWords } from '../item/content';
import type { AgentTarget } from '../item/types';
import { VoiceNotePlayer } from '../media/voice/VoiceNotePlayer';
import { normalizeAgentName } from '../text/agents';
import { MarkdownMessage } from '../text/MarkdownMessage';
import { findAgent, type GroupMember, type MentionTarget } from '../text/people';

/**
 * Both are optional. Where neither is given, everybody but agents and the current user is shown as
 * offline.
 */
export interface Presence {
  isUserOnline?(employeeId: Id): boolean;
  /** "online", "away" … */
  getUserStatus?(employeeId: Id): string | undefined;
}

/**
 * A handler that is left out disables the picture button for that kind of sender.
 */
export interface ProfileActions {
  onAvatarClick?(person: MentionTarget): void;
  onAgentClick?(agent: AgentTarget): void;
}

interface ThreadParentProps extends Presence, ProfileActions {
  message: ChatMessage;
  groupMembers: readonly GroupMember[];
  currentUserId: Id;
  /** The thread takes the place of the chat, and has more room. */
  fullScreen: boolean;
  onClose(): void;
}

/**
 * A status of "online" or "away" wins. Any other, such as "busy", is passed over for
 * `isUserOnline`, so a busy person who is connected shows as online.
 */
function presenceOf(id: Id, { isUserOnline, getUserStatus }: Presence) {
  const status = getUserStatus?.(id);
  if (status === 'online' || status === 'away') return status;
  return isUserOnline?.(id) ? 'online' : 'offline';
}

/** The message that a thread is about. */
export function ThreadParent({
  message,
  groupMembers,
  currentUserId,
  fullScreen,
  onClose,
  ...rest
}: ThreadParentProps) {
  const { sender_id: id = 0, created_at, voiceNote } = message;
  const agent = findAgent(groupMembers, id);
  // Hooks have to run on every render, so for an agent the lookup is given null instead of being
  // skipped.
  const profile = useProfileLookup(agent ? null : Number(id), message.name, message.avatar);
  // `||` rather than `??`, so that an empty name in the profile gives way to the one in the
  // message too.
  const name = normalizeAgentName(profile?.name || message.name);
  const avatar = profile?.avatar || message.avatar;
  const url = useImageUrl(avatar);
  const { onAgentClick, onAvatarClick } = rest;
  // Agents and the current user count as online without a question to `presenceOf`.
  const isPresent = agent || isSameId(id, currentUserId);
  const files = filesOf(message);
  const words = allWords(message);

  function openProfile(): void {
    // An agent is handed on with the picture's resolved address, or the raw one while there is
    // none. A person gets the raw one, and the id as text.
    if (agent) onAgentClick?.({ name, slug: agent.slug, avatar: url || avatar });
    else onAvatarClick?.({ id: String(id), name, avatar, email: '' });
  }

  return (
    <header
      className={cn(
        'relative shrink-0 border-b border-line',
        fullScreen ? 'pt-2 pr-6 pb-4 pl-8 max-xl:px-4' : 'py-3 pr-14 pl-5',
      )}
    >
      {fullScreen && (
        <button
          type="button"
          onClick={onClose}
          className="mb-2 -ml-1.5 inline-flex h-7 items-center gap-1.5 rounded-md px-1.5 text-sm text-quiet transition-colors hover:bg-black/5 hover:text-ink"
        >
          <ArrowLeft className="size-4" />
          Back to threads
        </button>
      )}
      <div className="flex gap-3">
        <button
          type="button"
          title={agent ? `View ${name}` : `View ${name}'s profile`}
          disabled={!(agent ? onAgentClick : onAvatarClick)}
          onClick={openProfile}
          className="mt-0.5 h-8 w-8.75 shrink-0 rounded-sm text-left"
        >
          <Avatar
            name={name}
            src={url}
            presence={isPresent ? 'online' : presenceOf(id, rest)}
            className="rounded-sm"
          />
        </button>
        <div className="min-w-0 flex-1 text-base">
          <p className="flex items-baseline gap-2">
            <span className="truncate font-semibold">{name}</span>
            <time className="text-xs whitespace-nowrap text-faint">
              {formatTime(created_at) || message.time}
            </time>
          </p>
          {words && (
            <div className={fullScreen ? 'line-clamp-6' : 'line-clamp-3'}>
              <MarkdownMessage
                text={words}
                mentions={message.mentions_data}
                groupMembers={groupMembers}
                currentUserId={currentUserId}
              />
            </div>
          )}
          {voiceNote && <VoiceNotePlayer autoLoad {...voiceNote} />}
          {files.length > 0 && <AttachmentGrid isSmall attachments={files} />}
        </div>
      </div>
      {!fullScreen && (
        <IconButton label="Close thread" onClick={onClose} className="absolute top-1.5 right-3">
          <X className="size-4.5" />
        </IconButton>
      )}
    </header>
  );
}
