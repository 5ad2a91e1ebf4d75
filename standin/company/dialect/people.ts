/** How the server may name employees, and the workspaces to which they belong. */
import { each, eachIn, type Rules, renamed, type Said, without } from './rules';

/**
 * The forms for these take the answer as a whole, without `each`, so they count on `employee` and
 * `workspaces` standing at its top level.
 */
const SIGN_IN = [
  'POST /login',
  'POST /login/force-other-device',
  'POST /login/handoff',
  'POST /login/handoff/force-other-device',
];

/**
 * Tests for the field and not its value, so a colleague whose `job_title` is null counts too.
 */
const isColleague = (record: Said) => 'job_title' in record;
/**
 * No form for members renames or drops `user_type`, so the rule for admins still finds members
 * whose other fields an earlier rule has renamed.
 */
const isMember = (record: Said) => record.user_type === 'employee';

/**
 * Splits at the first space: 'Anna Maria Berg' gives 'Anna' and 'Maria Berg'. A name of one word
 * gets an empty `last_name`, and `name` itself is gone.
 */
function inTwoParts({ name, ...employee }: Said): Said {
  const [first_name, ...others] = name.split(' ');
  return { ...employee, first_name, last_name: others.join(' ') };
}

/**
 * A rule's forms exclude each other, but different rules add up: a member can have both
 * `employee_id` and `role`.
 */
export const people: Rules = {
  'answer to a sign-in': {
    in: SIGN_IN,
    forms: {
      // The two fields about workspaces are written after the employee's own, so they win over any
      // of the same name.
      user: ({ employee, workspaces, requires_workspace_selection, ...answer }) => ({
        ...answer,
        user: { ...employee, workspaces, requires_workspace_selection },
      }),
      'workspaces as companies': ({ workspaces, ...answer }) => ({
        ...answer,
        workspaces: workspaces.map(
          ({ workspace_id, workspace_name, workspace_logo, ...workspace }: Said): Said => ({
            ...workspace,
            company: { id: workspace_id, name: workspace_name, logo: workspace_logo },
          }),
        ),
      }),
    },
  },
  'workspaces of the profile': {
    in: ['GET /profile'],
    forms: {
      'without company': each(
        (record) => 'company' in record,
        ({ company: { id, name, logo }, ...workspace }) => ({
          ...workspace,
          workspace_id: id,
          workspace_name: name,
          workspace_logo: logo,
        }),
      ),
    },
  },

  'names of colleagues': {
    in: ['GET /company-employees'],
    forms: eachIn(isColleague, {
      'first_name and last_name': inTwoParts,
      // The picture is `profile_image_url` here but `profile_img_url` for members of channels and
      // task chats; the two spellings are distinct forms to clients.
      employee_id: (employee) => renamed(employee, { id: 'employee_id', profile_image: 'profile_image_url' }),
      avatar: (employee) => renamed(employee, { profile_image: 'avatar' }),
      'id as text': (employee) => ({ ...employee, id: `${employee.id}` }),
    }),
  },
  colleagues: { in: ['GET /company-employees'], forms: { 'plain list': ({ data }) => data } },

  'members of a channel': {
    in: ['GET /chat/get-users-by-group/:id', 'GET /chat/group/messages/:id'],
    forms: eachIn(isMember, {
      employee_id: (member) => renamed(member, { id: 'employee_id', profile_image: 'profile_img_url' }),
      user_name: (member) => renamed(member, { name: 'user_name', profile_image: 'avatar' }),
    }),
  },
  'admins of a channel': {
    in: ['GET /chat/get-users-by-group/:id', 'GET /chat/group/messages/:id'],
    forms: eachIn(isMember, {
      // Only the name changes; the value stays as it was, whereas `role` below turns it into a
      // word.
      admin: (member) => renamed(member, { is_admin: 'admin' }),
      // Goes by truthiness, so 1 and true give 'admin', while 0, null or a missing field give
      // 'member'.
      role: (member) => ({
        ...without(member, 'is_admin'),
        role: member.is_admin ? 'admin' : 'member',
      }),
    }),
  },
  'members of the chat of a task': {
    in: ['GET /tasks/:id/chat'],
    forms: eachIn(isMember, {
      employee_id: (member) => renamed(member, { id: 'employee_id', profile_image: 'profile_img_url' }),
      // Differs from the form above in the picture as well, which becomes `avatar`.
      user_id: (member) => renamed(member, { id: 'user_id', profile_image: 'avatar' }),
    }),
  },
};
