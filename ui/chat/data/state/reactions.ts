/** An employee holds at most one reaction to a message. */

import type { ChatMessage, MessageReaction, ReactionUser } from '../records/message';
import { isSameId } from '../records/sender';

const without = (reaction: MessageReaction, user: ReactionUser, isMine: boolean): MessageReaction => {
  const users = reaction.users.filter(({ id }) => !isSameId(user.id, id));
  const isHeld = users.length < reaction.users.length || (isMine && reaction.reacted_by_me);
  if (!isHeld) return reaction;
  return {
    ...reaction,
    users,
    count: Math.max(0, reaction.count - 1),
    reacted_by_me: reaction.reacted_by_me && !isMine,
  };
};

/** Takes a person's reaction away. */
export const unreacted =
  (user: ReactionUser, isMine: boolean, emoji?: string) =>
  (message: ChatMessage): ChatMessage => {
    const reactions = message.reactions
      .map((reaction) => (emoji && reaction.emoji !== emoji ? reaction : without(reaction, user, isMine)))
      .filter(({ count }) => count > 0);
    const isSame =
      reactions.length === message.reactions.length &&
      reactions.every((reaction, index) => reaction === message.reactions[index]);
    return isSame ? message : { ...message, reactions };
  };

/** Gives a person's reaction to a message, in place of their former one. */
export const reacted =
  (
    user: ReactionUser,
    isMine: boolean,
    { emoji, custom_emoji = null }: Pick<MessageReaction, 'emoji' | 'custom_emoji'>,
  ) =>
  (message: ChatMessage): ChatMessage => {
    const given = message.reactions.find((reaction) => reaction.emoji === emoji);
    if (given?.users.some(({ id }) => isSameId(user.id, id))) return message;
    const { reactions } = unreacted(user, isMine)(message);
    const index = reactions.findIndex((reaction) => reaction.emoji === emoji);
    const before = reactions[index];
    const reaction: MessageReaction = {
      emoji,
      custom_emoji: before?.custom_emoji ?? custom_emoji,
      count: (before?.count ?? 0) + 1,
      reacted_by_me: isMine || (before?.reacted_by_me ?? false),
      users: [...(before?.users ?? []), user],
    };
    return {
      ...message,
      reactions: before ? reactions.with(index, reaction) : [...reactions, reaction],
    };
  };
