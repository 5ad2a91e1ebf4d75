/*
 * Makes the lines that tell of changes to a channel, such as a new member or a new name. For an
 * event, the sentence and the kind are worked out separately and joined by `buildSystemMessage`
 * into a record with an id of its own; a line from the server keeps its words and kind. Both ways
 * give the same record shape, with the time formatted for display.
 */
import { nowIso } from '../../../core/time';
import type { SystemMessage } from './message';
import type { GroupEvent } from './payloads';
import type { ServerSystemMessage } from './server';
import { formatTime } from './times';

/**
 * One matching field is enough; an event without `updated_fields` matches none.
 */
const changes = ({ updated_fields = [] }: GroupEvent, ...fields: string[]): boolean =>
  fields.some((field) => updated_fields.includes(field));

const changesPicture = (event: GroupEvent): boolean => changes(event, 'avatar', 'image', 'profile_img_url');

const actorName = (event: GroupEvent): string =>
  event.added_by_name ||
  event.removed_by_name ||
  event.updated_by_name ||
  event.deleted_by_name ||
  event.actor?.name ||
  event.actor_name ||
  'Someone';

/** What a line says of an event. */
export function groupEventText(event: GroupEvent): string {
  const actor = actorName(event);
  const { added_members, member_name } = event;
  // Built before the switch because two cases return it.
  const renamed = `${actor} changed the channel name to "${event.new_name || event.group_name || 'New Name'}"`;
  switch (event.type) {
    case 'member_added': {
      const added = added_members?.map(({ name }) => name).join(', ') ?? (member_name || 'members');
      return `${actor} added ${added} to the channel`;
    }
    case 'member_removed':
      return `${actor} removed ${event.removed_member_name || member_name || 'a member'} from the channel`;
    case 'member_left':
      return `${member_name || event.left_member_name || 'A member'} left the channel`;
    case 'group_created':
      return `${event.created_by_name || actor} created this channel`;
    case 'group_updated':
      // `group_name` alone does not count as a renaming here, since it only supplies the wording.
      if (changes(event, 'name') || event.old_name || event.new_name) return renamed;
      return changesPicture(event) ? `${actor} changed the channel photo` : `${actor} updated the channel`;
    case 'group_name_updated':
      return renamed;
    case 'group_image_updated':
      return `${actor} changed the channel photo`;
    case 'group_deleted':
      return `${actor} deleted the channel`;
    default:
      return event.message || `${actor} updated the channel`;
  }
}

/**
 * "group_updated" is absent because `kindOf` splits it into a change of name or of picture.
 */
const KINDS = new Set([
  'member_added',
  'member_removed',
  'member_left',
  'group_created',
  'group_name_updated',
  'group_image_updated',
  'group_deleted',
]);

function kindOf(event: GroupEvent): string {
  if (event.type !== 'group_updated') return KINDS.has(event.type) ? event.type : 'group_created';
  const isRenamed = changes(event, 'name');
  const hasName = event.old_name || event.new_name || event.group_name;
  // A bare `profile_img_url` counts only when the event holds no name at all: with `group_name`
  // "Plans" beside it, the kind is "group_name_updated".
  const isPictured = changesPicture(event) || (!hasName && event.profile_img_url);
  // A listed "name" wins over a picture, so ["name", "avatar"] gives the name's kind and
  // ["avatar"] the picture's. An event with no hint of either also gets the name's.
  return !isRenamed && isPictured ? 'group_image_updated' : 'group_name_updated';
}

/** The line that tells of an event, until the server's own is loaded. */
export function buildSystemMessage(event: GroupEvent): SystemMessage {
  const created_at = event.timestamp || event.updated_at || nowIso();
  // Without one of these ids `actor` is null, though the sentence may still name the person.
  const actorId = event.added_by ?? event.removed_by ?? event.updated_by;
  const targetId = event.removed_member_id ?? event.member_id;
  const { old_name, new_name, group_name, updated_fields } = event;
  // The random part keeps apart lines built within one millisecond. Building the same event twice
  // therefore gives two different ids.
  return {
    id: `system_${Date.now()}_${Math.random().toString(36).slice(2, 11)}`,
    type: 'system',
    message_type: kindOf(event),
    message: event.message || groupEventText(event),
    created_at,
    time: formatTime(created_at),
    actor: actorId ? { id: actorId, name: actorName(event), profile_image: null } : null,
    target_employee: targetId
      ? {
          id: targetId,
          name: event.removed_member_name || event.member_name || 'Unknown',
          profile_image: null,
        }
      : null,
    metadata: event.metadata ?? { old_name, new_name: new_name || group_name, updated_fields },
  };
}

/** A line as the server keeps it. It counts them apart from the messages, whose numbers they would take. */
export const mapSystemMessage = (line: ServerSystemMessage): SystemMessage => ({
  id: `system_${line.id}`,
  type: 'system',
  message_type: line.message_type,
  message: line.message,
  created_at: line.created_at,
  time: formatTime(line.created_at),
  actor: line.actor,
  target_employee: line.target_employee,
  metadata: line.metadata,
});
