import { useRef, useState } from 'react';
import { pushRecentEmoji } from '../../../core/emoji';
import type { ChatMessage, MessageReaction, ReactionUser } from '../../data/records';
import { isSameId } from '../../data/records/sender';
import { reacted, unreacted } from '../../data/state/reactions';

interface ReactionsOptions {
  /** As the message has them. */
  given: readonly MessageReaction[];
  me: ReactionUser;
  onReact?(emoji: string, customEmoji?: string): unknown;
  onRemoveReaction?(emoji: string): unknown;
}

/** The reactions as they are shown before the message itself has them, and what it had when that began. */
interface Ahead {
  given: string;
  reactions: readonly MessageReaction[];
}

const isMine = ({ reacted_by_me, users }: MessageReaction, me: ReactionUser): boolean =>
  reacted_by_me || users.some(({ id }) => isSameId(id, me.id));

/**
 * Reacts at once, for the server to follow. An employee holds one reaction to a message, so that another one first takes
 * the former back; until both are done, further presses are ignored.
 */
export function useReactions({ given, me, onReact, onRemoveReaction }: ReactionsOptions) {
  const [ahead, setAhead] = useState<Ahead | null>(null);
  const [isBusy, setBusy] = useState(false);
  const isRunning = useRef(false);
  // As soon as the message has others, they are shown.
  const reactions = ahead?.given === JSON.stringify(given) ? ahead.reactions : given;

  function show(change: (message: ChatMessage) => ChatMessage, from: readonly MessageReaction[]) {
    const next = change({ reactions: from } as ChatMessage).reactions;
    setAhead({ given: JSON.stringify(given), reactions: next });
    return next;
  }

  /** Returns whether the reaction was added; nothing when it failed or had to wait. */
  async function toggle(emoji: string, customEmoji?: string | null): Promise<boolean | undefined> {
    if (isRunning.current) return undefined;
    isRunning.current = true;
    setBusy(true);
    try {
      const former = reactions.find((reaction) => isMine(reaction, me))?.emoji;
      let next = reactions;
      if (former) {
        next = show(unreacted(me, true, former), next);
        await onRemoveReaction?.(former);
      }
      if (former === emoji) return false;
      show(reacted(me, true, { emoji, custom_emoji: customEmoji }), next);
      pushRecentEmoji(emoji, customEmoji ?? undefined);
      await onReact?.(emoji, customEmoji ?? undefined);
      return true;
    } catch (error) {
      console.warn('[MessageItem] The reaction was refused:', error);
      setAhead(null);
      return undefined;
    } finally {
      isRunning.current = false;
      setBusy(false);
    }
  }

  return { reactions, isBusy, toggle, isMine: (reaction: MessageReaction) => isMine(reaction, me) };
}
