/** Accounts of an employee at services that hold meetings. Google's also brings its calendar. */
import type { Platform } from '../demo/calendar';
import type { Records, Service } from '../records';
import { type EmployeeContext, type Endpoints, Refusal, texts } from '../server/endpoints';
import { newSecret } from './sign-in';

export const SERVICES = { zoom: 'Zoom', google_meet: 'Google' } as const;
const ADDRESS_FIELDS = { zoom: 'zoom_email', google_meet: 'google_email' } as const;

/** Where the employee allows the use of an account; the page is the company's own. */
function authAddress({ records, me, url }: EmployeeContext, service: Service): string {
  const code = newSecret();
  records.permissions.set(code, { employee: me.id, service });
  return `${url}/connect/${encodeURIComponent(code)}`;
}

/** The employee has allowed it. The code works once. */
export function connect(records: Records, code: string): Service {
  const asked = records.permissions.get(code);
  if (!asked) throw new Refusal(404, 'This link was used or has never been one.');
  records.permissions.delete(code);
  const { employee, service } = asked;
  const person = records.employees.find(({ id }) => id === employee)?.person;
  const address = records.people.find(({ id }) => id === person)?.email;
  records.connections.set(employee, { ...records.connections.get(employee), [service]: address });
  return service;
}

/** Refuses, with the way to a connection, where the service of a planned meeting has none. */
export function needsConnection(context: EmployeeContext, platform: Platform): void {
  const { records, me } = context;
  if (platform === 'manual' || records.connections.get(me.id)?.[platform]) return;
  throw new Refusal(200, `Connect your ${SERVICES[platform]} account first.`, {
    requires_auth: true,
    auth_url: authAddress(context, platform),
  });
}

/** The service of a new meeting: the one that was asked for, else one that is connected. */
export function mustBeConnected({ records, me }: EmployeeContext, wanted?: Platform): Platform {
  const connected = records.connections.get(me.id) ?? {};
  const platform = wanted ?? (['google_meet', 'zoom'] as const).find((service) => connected[service]);
  if (!platform)
    throw new Refusal(422, 'Connect Zoom or Google Meet first.', { error_code: 'NO_PLATFORM_CONNECTED' });
  if (platform !== 'manual' && !connected[platform])
    throw new Refusal(422, `Connect your ${SERVICES[platform]} account first.`, {
      error_code: `${platform.toUpperCase()}_NOT_CONNECTED`,
    });
  return platform;
}

const endpointsOf = (path: string, service: Service): Endpoints<EmployeeContext> => ({
  [`GET /${path}/auth-url`]: (context: EmployeeContext) => ({
    success: true,
    auth_url: authAddress(context, service),
  }),
  [`GET /${path}/status`]: ({ records, me }: EmployeeContext) => {
    const address = records.connections.get(me.id)?.[service];
    return {
      success: true,
      connected: Boolean(address),
      data: address ? { [ADDRESS_FIELDS[service]]: address } : null,
    };
  },
  [`POST /${path}/callback`]: ({ records, body }: EmployeeContext) => {
    connect(records, texts(body, 'code').code);
    return { success: true, connected: true };
  },
  [`POST /${path}/disconnect`]: ({ records, me }: EmployeeContext) => {
    records.connections.set(me.id, { ...records.connections.get(me.id), [service]: undefined });
    return { success: true };
  },
});

export const connections = { ...endpointsOf('zoom', 'zoom'), ...endpointsOf('google-meet', 'google_meet') };
