/*
 * Lists the workspaces in which a person is employed and moves the person into one of them with a
 * new token. Both start from the person's employments, so a workspace outside them is neither
 * listed nor entered. A disabled employment stays in the list with its reason, but entering it is
 * refused. Selecting and switching are the same act and share one handler.
 */
import { known } from '../records';
import { type Endpoints, type PersonContext, Refusal } from '../server/endpoints';
import { employeeRecord, employmentsOf, issueToken } from './sign-in';

/** A token for another workspace. The old one stays valid: other windows may still hold it. */
function enter({ records, person, token, body }: PersonContext): object {
  // The id may come as a number or as text: "2" and 2 find the same workspace. A missing id
  // becomes NaN, which equals nothing, and ends in the refusal below.
  const employee = employmentsOf(records, person).find(
    ({ workspace }) => workspace === Number(body.workspace_id),
  );
  if (!employee) throw new Refusal(403, 'You do not belong to this workspace.');
  // This must stand before the token is issued, so that a suspended employee leaves with none.
  if (employee.disabledReason)
    throw new Refusal(403, 'Your access to this workspace is currently suspended.');
  const { id, name } = known(records.workspaces, employee.workspace);
  const user = employeeRecord(person, employee);
  return {
    success: true,
    data: { token: issueToken(records, token.session, employee), user, workspace: { id, name } },
  };
}

export const workspaces: Endpoints<PersonContext> = {
  'GET /workspace/list': ({ records, person, token }) => ({
    success: true,
    data: {
      workspaces: employmentsOf(records, person).map((employee) => {
        const { id, name, logo } = known(records.workspaces, employee.workspace);
        // The active entry is found by object identity, not by id. Employments must therefore be
        // the same objects that the tokens hold; with copies, no workspace would show as active.
        return {
          workspace_id: id,
          workspace_name: name,
          workspace_logo: logo,
          status: 'active',
          role: employee.role,
          is_disabled: employee.disabledReason !== null,
          disabled_reason: employee.disabledReason,
          is_active: employee === token.employee,
        };
      }),
    },
  }),

  'POST /workspace/select': enter,
  'POST /workspace/switch': enter,
};
