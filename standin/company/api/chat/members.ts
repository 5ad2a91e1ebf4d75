import { assistants } from '../../demo/assistants';
import { known, type Records } from '../../records';
import { cardOf } from '../people';
import type { Chat } from './chats';

/** Those who take part, as dialogs, mentions and names beside messages need them. */
export const membersOf = (records: Records, { group, members }: Chat) => [
  ...members.map((id) => ({
    ...cardOf(records, id),
    email: known(records.people, known(records.employees, id).person).email,
    is_admin: group?.creator === id && !group.general,
    is_removed: false,
    user_type: 'employee',
    is_agent: false,
  })),
  ...(group?.assistant ? assistants : []).map(({ id, name, slug, icon }) => ({
    id: `agent:${id}`,
    name,
    profile_image: icon,
    custom_icon_url: icon,
    is_admin: false,
    is_removed: false,
    user_type: 'agent',
    is_agent: true,
    agent_slug: slug,
  })),
];
