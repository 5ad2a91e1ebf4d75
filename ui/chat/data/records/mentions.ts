/*
 * Brings the mentions of a server's message to one shape, whether they come nested, flat or for
 * everybody.
 */
import type { Id } from '../../../../bridge';
import type { MentionData } from './message';
import type { ServerPerson } from './server';

type ServerMention = MentionData &
  Omit<ServerPerson, 'id'> & { id?: Id; user_id?: Id; email?: string; is_all?: boolean };

function mentionOf(given: unknown): MentionData {
  const mention = given as ServerMention;
  // An entry that already has an employee or a type passes unchanged, and so does one that is no
  // object.
  if (typeof given !== 'object' || !given || mention.employee || mention.type) return mention;
  const { position_start, position_end } = mention;
  if (mention.is_all) return { type: 'all', position_start, position_end };
  const employee = {
    id: mention.employee_id || mention.id || mention.user_id,
    name: mention.name || mention.employee_name || mention.user_name || '',
    email: mention.email || undefined,
    profile_image: mention.profile_image || mention.avatar || null,
  };
  return { type: 'user', employee, position_start, position_end };
}

/**
 * An empty list gives undefined, just as a missing one does, so callers have one case for no
 * mentions.
 */
export const normalizeMentions = (given: unknown): MentionData[] | undefined =>
  Array.isArray(given) && given.length > 0 ? given.map(mentionOf) : undefined;
