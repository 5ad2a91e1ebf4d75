import type { Id } from '../../../../bridge';
import { profileLookupCache } from '../../../core/images';
import type { MentionData } from '../../data/records';
import type { ServerPerson } from '../../data/records/payloads';
import { memberOf, nameOf, pictureOf } from '../../data/records/sender';
import { AGENT_DISPLAY_NAME, normalizeAgentName } from './agents';

/** Somebody who takes part in a conversation: a colleague or an agent. */
export interface GroupMember extends ServerPerson {
  sender_name?: string;
  email?: string;
  profile_tagline?: string;
  user_type?: string;
  is_agent?: boolean;
  agent_slug?: string | null;
  slug?: string | null;
  custom_icon_url?: string | null;
}

/** Whom a press on a mention is about. */
export interface MentionTarget {
  id: string;
  name: string;
  /** An object key or an address, or empty. */
  avatar: string;
  email: string;
}

/** Whom the mentions of a text may name. */
export interface MentionContext {
  /** The message's own list of those it mentions. */
  mentions?: readonly MentionData[];
  groupMembers?: readonly GroupMember[];
  currentUserId?: Id;
  currentUserName?: string;
}

export const memberName = (member: GroupMember): string => nameOf(member) || member.sender_name || '';

export const memberId = (member: GroupMember): Id | undefined => member.id ?? member.employee_id;

const isAgent = ({ user_type, is_agent, id }: GroupMember): boolean =>
  user_type === 'agent' || is_agent === true || String(id).startsWith('agent:');

const withoutKind = (id: Id | undefined): string => String(id).replace('agent:', '');

export interface Agent {
  id: string;
  name: string;
  slug: string;
  avatar: string;
}

/** The first agent of a conversation, or the one with this id. */
export function findAgent(members: readonly GroupMember[], id?: Id): Agent | undefined {
  const agent = members.find(
    (member) => isAgent(member) && (id === undefined || withoutKind(member.id) === withoutKind(id)),
  );
  return (
    agent && {
      id: String(agent.id ?? ''),
      name: normalizeAgentName(agent.name || agent.user_name || AGENT_DISPLAY_NAME),
      slug: agent.agent_slug || agent.slug || 'rivive-tasks',
      avatar: pictureOf(agent) || agent.custom_icon_url || '',
    }
  );
}

/** What is known of an employee: the company's own list comes first, then the conversation's, then the message's. */
export function personOf(
  id: Id | undefined,
  members: readonly GroupMember[],
  known: MentionData['employee'] = {},
): MentionTarget | undefined {
  const profile = id === undefined ? undefined : profileLookupCache.get(Number(id));
  const member: GroupMember | undefined = memberOf(members, id);
  // Some records carry this word in place of a name.
  const ownName = known.name?.toLowerCase() === 'user' ? '' : known.name;
  const name = profile?.name || (member && memberName(member)) || ownName;
  if (!name) return undefined;
  return {
    id: String(id ?? 0),
    name,
    avatar: profile?.avatar || pictureOf(member) || known.profile_image || '',
    email: member?.email || known.email || '',
  };
}
