import type { Employee } from '../records';
import type { Context, EmployeeContext, Endpoints } from '../server/endpoints';
import { serverTime } from '../time';
import { cardOf, colleaguesOf } from './people';

function setPresence({ now, emit }: Context, me: Employee, presence: Employee['presence']): object {
  me.presence = presence;
  tellPresence({ now, emit }, me);
  return { success: true };
}

/** Tells the company that an employee came, went, or began or ended their work. */
export function tellPresence({ now, emit }: Pick<Context, 'now' | 'emit'>, me: Employee): void {
  me.lastSeen = now;
  emit(`private-company_${me.workspace}`, 'employee_presence_updated', {
    employee_id: me.id,
    presence_status: me.presence,
    last_seen_at: serverTime(now),
  });
}

export const presence: Endpoints<EmployeeContext> = {
  'POST /heartbeat': ({ me, now }) => {
    me.lastSeen = now;
    return { success: true };
  },

  'GET /presence': ({ records, me }) => ({
    success: true,
    data: colleaguesOf(records, me).map((employee) => {
      const { id: employee_id, ...card } = cardOf(records, employee.id);
      return {
        employee_id,
        ...card,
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
