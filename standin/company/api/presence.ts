import { type Employee, known, type Records } from '../records';
import type { Context, EmployeeContext, Endpoints } from '../server/endpoints';
import { serverTime } from '../time';

function setPresence({ now, emit }: Context, me: Employee, presence: Employee['presence']): object {
  me.presence = presence;
  me.lastSeen = now;
  emit(`private-company_${me.workspace}`, 'employee_presence_updated', {
    employee_id: me.id,
    presence_status: presence,
    last_seen_at: serverTime(now),
  });
  return { success: true };
}

export const colleaguesOf = (records: Records, me: Employee) =>
  records.employees.filter(({ workspace, disabledReason }) => workspace === me.workspace && !disabledReason);

export const presence: Endpoints<EmployeeContext> = {
  'POST /heartbeat': ({ me, now }) => {
    me.lastSeen = now;
    return { success: true };
  },

  'GET /presence': ({ records, me }) => ({
    success: true,
    data: colleaguesOf(records, me).map((employee) => {
      const { name, picture } = known(records.people, employee.person);
      return {
        employee_id: employee.id,
        name,
        profile_image: picture,
        presence_status: employee.presence,
        last_seen_at: serverTime(employee.lastSeen),
      };
    }),
  }),

  'POST /presence/online': (context) => setPresence(context, context.me, 'online'),
  'POST /presence/away': (context) => setPresence(context, context.me, 'away'),
};

/** A closing page says goodbye without a token; that is accepted, though it does not tell who left. */
export const beacon: Endpoints<Context> = {
  'POST /presence/offline': (context) =>
    context.me ? setPresence(context, context.me, 'offline') : { success: true },
};
