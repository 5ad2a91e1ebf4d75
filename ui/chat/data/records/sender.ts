import type { Id } from '../../../../bridge';
import { profileLookupCache } from '../../../core/images';
import { getSessionEmployee } from '../../../core/session';
import type { ServerChatMessage, ServerPerson } from './server';

export interface Sender {
  id?: Id;
  name: string;
  avatar: string;
}

type Person = ServerPerson & { user_id?: Id };

export const isSameId = (one: Id | null | undefined, other: Id | null | undefined): boolean =>
  one !== undefined && one !== null && String(one) === String(other);

export const nameOf = (person: Person | null | undefined): string =>
  person?.name || person?.user_name || person?.employee_name || person?.full_name || '';

export const pictureOf = (person: Person | null | undefined): string =>
  person?.profile_image || person?.profile_img_url || person?.profile_image_url || person?.avatar || '';

export const memberOf = (members: readonly Person[] | undefined, id: Id | null | undefined) =>
  members?.find(
    (member) => isSameId(id, member.id) || isSameId(id, member.employee_id) || isSameId(id, member.user_id),
  );

/**
 * Who wrote a message. The server names people in many ways, and leaves out what it takes for known: the employee's
 * own record, the chat's members and what is remembered of the colleagues fill that in.
 */
export function senderOf(message: ServerChatMessage, members?: readonly Person[]): Sender {
  const { employee_sender, company_sender } = message;
  const sender = message.sender ?? message.sender_info;
  const id = message.sender_id ?? sender?.id ?? employee_sender?.id;
  let name =
    nameOf(sender) ||
    employee_sender?.name ||
    company_sender?.name ||
    message.sender_name ||
    message.user_name ||
    message.employee_name ||
    message.from_name ||
    '';
  let avatar =
    pictureOf(sender) ||
    employee_sender?.profile_image ||
    company_sender?.profile_img_url ||
    message.sender_avatar ||
    message.profile_image ||
    message.avatar ||
    '';
  if (id === undefined) return { name: name || 'Unknown', avatar };

  const self = getSessionEmployee();
  const own = isSameId(id, self?.id) ? self : undefined;
  const member = memberOf(members, id);
  const known = profileLookupCache.get(Number(id));
  name ||= own?.name || nameOf(member);
  if (!name || name === 'Unknown') name = known?.name || 'Unknown';
  // The picture of the moment stands before the one that the message was sent with.
  avatar = own?.profile_image || pictureOf(member) || avatar || known?.avatar || '';
  if (name !== 'Unknown') profileLookupCache.setIfAbsent(Number(id), { name, avatar });
  return { id, name, avatar };
}
