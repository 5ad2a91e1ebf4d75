/** Making, changing and leaving channels. */
import { type Channel, newChannel } from '../../demo/channels';
import { type EmployeeContext, type Endpoints, found, invalid, Refusal, texts } from '../../server/endpoints';
import { cardOf, colleaguesOf } from '../people';
import { announce } from './channel-lines';
import { groupChat, mustWrite } from './chats';
import { membersOf } from './members';

/** The channel that a request names, where its sender decides. */
function managedChannel(context: EmployeeContext): Channel {
  // The checks build on each other: groupChat turns away strangers, mustWrite turns away former
  // members and anyone once the channel is deleted, and what remains is whether the sender created
  // it. The general channel and those of tasks cannot be managed even by their creator.
  const chat = groupChat(context, context.params.id);
  mustWrite(chat, context.me);
  if (!chat.group || chat.group.general || chat.group.task || chat.group.creator !== context.me.id)
    throw new Refusal(403, 'Only the admin of a channel may do this.');
  return chat.group;
}

/** Clients ask again where the first answer was lost; what is done is then done. */
const DONE = { status: true };

const groupRecord = ({ id, name, picture, creator }: Channel) => ({
  id,
  name,
  profile_img_url: picture,
  created_by: creator,
});

/**
 * One id that is not found among the colleagues refuses the whole request, so nobody is added by
 * halves. Duplicates collapse, and anything but an array means nobody.
 */
const chosenColleagues = ({ records, me }: EmployeeContext, ids: unknown): number[] =>
  Array.isArray(ids) ? [...new Set(ids.map((id) => found(colleaguesOf(records, me), id).id))] : [];

const named = ({ records }: EmployeeContext, ids: number[]) => ids.map((id) => cardOf(records, id));

export const groups: Endpoints<EmployeeContext> = {
  'GET /chat/get-users-by-group/:id': (context) => ({
    status: true,
    data: { members: membersOf(context.records, groupChat(context, context.params.id)) },
  }),

  'POST /chat/create-group': (context) => {
    const { records, person, me, body } = context;
    const { name } = texts(body, 'name');
    // The creator comes first and is a member even if not named; naming them as well adds no
    // second entry. With 103 creating and [101] chosen this gives [103, 101].
    const members = [...new Set([me.id, ...chosenColleagues(context, body.newMemberIds)])];
    // A missing and an empty address both mean no picture.
    const picture = `${body.image_url ?? ''}` || null;
    const { workspace } = me;
    const group = newChannel(++records.lastId, name.trim(), me.id, members, { picture, workspace });
    records.channels.push(group);
    announce(context, group, {
      type: 'group_created',
      text: `${person.name} created this channel`,
      fields: { created_by: me.id, created_by_name: person.name },
    });
    return { status: true, data: { group: groupRecord(group) } };
  },

  'PUT /chat/group/:id': (context) => {
    const { person, me, body } = context;
    const group = managedChannel(context);
    // Taken before the changes below, to compare with afterwards. A shallow copy is enough, since
    // name and picture are replaced whole.
    const before = { ...group };
    // A field that is absent stays as it was, while an empty image_url removes the picture.
    if ('name' in body) group.name = texts(body, 'name').name.trim();
    if ('image_url' in body) group.picture = `${body.image_url ?? ''}` || null;
    const isRenamed = group.name !== before.name;
    const hasNewPicture = group.picture !== before.picture;
    const updated_fields = [...(isRenamed ? ['name'] : []), ...(hasNewPicture ? ['image'] : [])];
    // A request that changes nothing is answered without telling anyone. If name and picture both
    // change there is one announcement: its text speaks of the name, its fields carry both.
    if (updated_fields.length)
      announce(context, group, {
        type: 'group_updated',
        line: isRenamed ? 'group_name_updated' : 'group_image_updated',
        text: `${person.name} changed the channel ${isRenamed ? `name to "${group.name}"` : 'photo'}`,
        metadata: { old_name: before.name, new_name: group.name, updated_fields },
        fields: {
          updated_fields,
          updated_by: me.id,
          updated_by_name: person.name,
          ...(isRenamed && { old_name: before.name, new_name: group.name }),
          ...(hasNewPicture && { profile_img_url: group.picture }),
        },
      });
    return { status: true, data: { group: groupRecord(group) } };
  },

  'DELETE /chat/groups/:id': (context) => {
    const { me, person, now, params } = context;
    // This must come before managedChannel, which refuses deleted channels with 403 and would turn
    // a repeated request into an error.
    if (groupChat(context, params.id).group?.deleted) return DONE;
    const group = managedChannel(context);
    // The channel stays in the records with its members and is only marked, so the contacts can
    // still list it as deleted.
    group.deleted = now;
    announce(context, group, {
      type: 'group_deleted',
      text: `${person.name} deleted the channel`,
      fields: { deleted_by: me.id, deleted_by_name: person.name },
    });
    return DONE;
  },

  'POST /chat/groups/:id/add-members': (context) => {
    const { person, me, body } = context;
    const group = managedChannel(context);
    // Those who are members already are skipped. If nobody is left, nothing is announced and the
    // answer lists no ids.
    const added = chosenColleagues(context, body.employee_ids).filter((id) => !group.members.includes(id));
    if (added.length) {
      group.members.push(...added);
      // Whoever comes back loses the entry of having left; otherwise membership would go on
      // reporting 'left' or 'removed'.
      for (const id of added) group.former.delete(id);
      const added_members = named(context, added);
      announce(context, group, {
        type: 'member_added',
        text: `${person.name} added ${added_members.map(({ name }) => name).join(', ')} to the channel`,
        target: added[0],
        fields: { added_members, added_by: me.id, added_by_name: person.name },
      });
    }
    return { status: true, data: { added_employee_ids: added } };
  },

  'POST /chat/remove-members/:id': (context) => {
    const { records, person, me, now, body } = context;
    const group = managedChannel(context);
    const { id, name } = cardOf(records, found(records.employees, body.employee_id).id);
    // The admin therefore stays a member of the channel, and leaving is refused to them as well.
    if (id === me.id) throw invalid({ employee_id: ['You cannot remove yourself.'] });
    // A repeated request ends here, so the time of the removal is not moved and no second
    // announcement is made.
    if (!group.members.includes(id)) return DONE;
    group.members = group.members.filter((member) => member !== id);
    // This time is the limit that isVisible applies: what was written up to it stays readable,
    // what comes later does not.
    group.former.set(id, { status: 'removed', at: now });
    // The removed person is no longer among the members, so also names them as someone to be told.
    announce(context, group, {
      type: 'member_removed',
      text: `${person.name} removed ${name} from the channel`,
      target: id,
      fields: {
        removed_member_id: id,
        removed_member_name: name,
        removed_by: me.id,
        removed_by_name: person.name,
      },
      also: [id],
    });
    return DONE;
  },

  'POST /chat/groups/:id/leave': (context) => {
    const { person, me, now, params } = context;
    const chat = groupChat(context, params.id);
    const { group } = chat;
    // Whoever has left before gets the same answer again, even if the channel has been deleted
    // since. Someone who was never a member has already been refused by groupChat.
    if (!group?.members.includes(me.id)) return DONE;
    mustWrite(chat, me);
    if (group.general || group.task) throw new Refusal(403, 'Nobody can leave this channel.');
    if (group.creator === me.id) throw new Refusal(403, 'The admin of a channel cannot leave it.');
    group.members = group.members.filter((member) => member !== me.id);
    // Set together with the change of members above: groupChat lets a former member in by this
    // entry, and without it they would lose what they could read until now.
    group.former.set(me.id, { status: 'left', at: now });
    announce(context, group, {
      type: 'member_left',
      text: `${person.name} left the channel`,
      target: me.id,
      fields: { member_id: me.id, member_name: person.name, left_member_name: person.name },
      also: [me.id],
    });
    return DONE;
  },
};
