/*
 * Settles whom to show as the author of a message and draws them. useSender merges the looked-up
 * profile, the agent found in the group and what the message itself carries into one name and
 * picture. That result goes to both the picture button and the header line, so the two agree. The
 * button reports a press to one of two handlers, depending on whether an agent was found.
 */
import { Mark } from '../../../core/controls';
import { AvatarWithFallback, imageCache, useProfileLookup } from '../../../core/images';
import { normalizeAgentName } from '../text/agents';
import { findAgent, personOf } from '../text/people';
import type { MessageItemProps } from './types';

/** Who wrote a message, as the company knows them now. */
export function useSender({ sender_id, name = '', avatar = '', groupMembers = [] }: MessageItemProps) {
  const agent = sender_id === undefined ? undefined : findAgent(groupMembers, sender_id);
  // An agent may have the number of an employee.
  const profile = useProfileLookup(agent ? null : Number(sender_id));
  // The chain uses || so that an empty string falls through like a missing value. With no name at
  // all, a message that has a picture gets "Unknown" and one without gets an empty name.
  return {
    agent,
    name: profile?.name || normalizeAgentName(name) || (avatar ? 'Unknown' : ''),
    avatar: profile?.avatar || avatar || agent?.avatar || '',
  };
}

interface SenderProps {
  message: MessageItemProps;
  sender: ReturnType<typeof useSender>;
}

/** The sender's picture, which leads to their profile. */
export function SenderPicture({ message, sender: { agent, name, avatar } }: SenderProps) {
  const { sender_id, groupMembers = [], onAvatarClick, onAgentClick } = message;
  // The button is disabled when the handler for this kind of sender is missing, even if the other
  // one was given.
  const press = agent ? onAgentClick : onAvatarClick;
  function open(): void {
    const picture = imageCache.getCachedUrl(avatar) || avatar;
    const email = personOf(sender_id, groupMembers)?.email ?? '';
    if (agent) onAgentClick?.({ name, slug: agent.slug, avatar: picture });
    else onAvatarClick?.({ id: String(sender_id ?? ''), name, avatar: picture, email });
  }
  return (
    <button
      type="button"
      aria-label={`Open ${name}’s profile`}
      disabled={!press}
      onClick={open}
      className="mt-0.5 flex h-8.75 shrink-0 rounded-sm select-none"
    >
      {agent && !avatar ? (
        <span className="grid size-8.75 place-items-center rounded-sm bg-brand text-white">
          <Mark className="size-3/5" />
        </span>
      ) : (
        <AvatarWithFallback src={avatar} name={name} size={35} radius={4} />
      )}
    </button>
  );
}

/** The line above a message. */
export function Header({ message, sender }: SenderProps) {
  // A deleted message keeps its name and time but loses both marks.
  const { time, is_edited, isPinned, is_deleted } = message;
  return (
    <header className="flex items-baseline gap-2">
      <span className="truncate text-base font-semibold">{sender.name}</span>
      <time className="text-xs whitespace-nowrap text-faint">{time}</time>
      {is_edited && !is_deleted && <span className="text-xs text-faint">(edited)</span>}
      {isPinned && !is_deleted && <span className="text-xs text-faint">(pinned)</span>}
    </header>
  );
}
