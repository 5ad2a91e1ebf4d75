/*
 * Builds the list of those who can be mentioned in a chat. Member records become candidates first,
 * and a guest is then added only if no agent is among them.
 */
import type { Id } from '../../../../bridge';
import { isSameId } from '../../data/records/sender';
import { guestInChats } from '../text/agents';
import type { MentionCandidate } from '../text/MentionList';
import { findAgent, type GroupMember, memberId, personOf } from '../text/people';

export function withGuest(candidates: readonly MentionCandidate[]): readonly MentionCandidate[] {
  // With an agent present the guest is not even asked for, and the same array comes back.
  const guest = candidates.some(({ isAgent }) => isAgent) ? undefined : guestInChats();
  return guest ? [...candidates, guest] : candidates;
}

/** The members of a chat whom somebody can mention there: not themselves, and no agents in a task's chat. */
export const toMentionCandidates = (
  members: readonly GroupMember[],
  selfId: Id | undefined,
  isTaskChat = false,
): MentionCandidate[] =>
  members.flatMap<MentionCandidate>((member) => {
    const id = memberId(member);
    if (isSameId(id, selfId)) return [];
    const agent = findAgent([member]);
    if (agent && isTaskChat) return [];
    if (agent) {
      const { name, avatar, slug } = agent;
      const email = member.profile_tagline ?? '';
      // An agent without an id is known by its slug, as "agent:" and the slug.
      return { id: agent.id || `agent:${slug}`, name, avatar, email, isAgent: true, agentSlug: slug };
    }
    const { name = 'Unknown', avatar = '', email = '' } = personOf(id, [member]) ?? {};
    // Only people get here, so the id can become a number.
    return { id: Number(id), name, avatar, email };
  });
