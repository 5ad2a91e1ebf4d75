/**
 * What employees have written on this machine and not sent, and what the assistant keeps here for them. Each of them loses only
 * their own by signing out, and others find theirs when they are back.
 */
import { ASSISTANT_PREFIX, UNSENT_PREFIX } from '../storage/keys';
import { local } from '../storage/local';
import { sessionStore } from './session';

interface Owned {
  employeeId?: number;
  companyId?: number;
}

/** Whether it is the signed-in person who works at this company under this id. */
export function isOwnAccount(company: unknown, employee: unknown): boolean {
  const { employee: self, workspaces } = sessionStore.getState();
  const accounts = [
    [self?.company_id, self?.id],
    ...workspaces.map((one) => [one.company.id, one.employee?.id]),
  ];
  return accounts.some(([at, id]) => `${at}` === `${company}` && `${id}` === `${employee}`);
}

/** Whose it is stands in the name of its key, or in the value. */
function isOwn(key: string): boolean {
  const [, company, employee] = /[_:](\d+)[_:](\d+)(?=[_:]|$)/.exec(key) ?? [];
  if (company) return isOwnAccount(company, employee);
  const { companyId, employeeId } = local.getJson<Owned | null>(key) ?? {};
  return companyId === undefined || isOwnAccount(companyId, employeeId);
}

const keysOf = (...prefixes: string[]): string[] =>
  Object.keys(localStorage).filter((key) => prefixes.some((prefix) => key.startsWith(prefix)) && isOwn(key));

/** How many messages, drafts and other texts the signed-in person has written here and not sent. */
export const countUnsentWork = (): number => keysOf(UNSENT_PREFIX).length;

/** Returns the operation that removes all of it, to be run once the session has ended. */
export function holdOwnWork(): () => void {
  const keys = keysOf(UNSENT_PREFIX, ASSISTANT_PREFIX);
  return () => {
    for (const key of keys) local.remove(key);
  };
}
