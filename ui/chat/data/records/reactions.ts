/*
 * Turns the server's reactions into the records that a message keeps, giving each reactor an id, a
 * name and a picture. What the reaction tells of a person comes first, and the chat's members are
 * asked only when it holds no name.
 */
import { filled } from './filled';
import type { MessageReaction, ReactionUser } from './message';
import { memberOf, nameOf, pictureOf } from './sender';
import type { ServerPerson, ServerReaction, ServerReactor } from './server';

function reactorOf(user: ServerReactor, members?: readonly ServerPerson[]): ReactionUser {
  const id = user.id ?? user.employee_id ?? user.user_id;
  const { employee, user: account, sender, reactor } = user;
  const name =
    nameOf(user) || employee?.name || account?.name || sender?.name || reactor?.name || user.first_name;
  const avatar = pictureOf(user) || employee?.profile_image || account?.profile_image || '';
  // A named reactor without a picture keeps the empty text, since the members are not searched for
  // it.
  if (name) return { id, name, avatar };
  const member = memberOf(members, id);
  return { id, name: nameOf(member) || 'Unknown', avatar: avatar || pictureOf(member) };
}

export const reactionsOf = (
  given: readonly ServerReaction[],
  members?: readonly ServerPerson[],
): MessageReaction[] =>
  given.map(({ emoji, custom_emoji, count, reacted_by_me, users, employees }) => {
    const reactors = filled(users, employees);
    // A missing count, or 0, becomes 1.
    return {
      emoji,
      count: count || 1,
      reacted_by_me: reacted_by_me ?? false,
      custom_emoji: custom_emoji || reactors.find((user) => user.custom_emoji)?.custom_emoji || null,
      users: reactors.map((user) => reactorOf(user, members)),
    };
  });
