import { known, type Records } from '../../records';
import { cardOf } from '../people';
import type { Chat } from './chats';

/** Those who take part, as dialogs, mentions and names beside messages need them. */
export const membersOf = (records: Records, { group, members }: Chat) =>
  members.map((id) => ({
    ...cardOf(records, id),
    email: known(records.people, known(records.employees, id).person).email,
    is_admin: group?.creator === id,
    is_removed: false,
    user_type: 'employee',
    is_agent: false,
  }));
