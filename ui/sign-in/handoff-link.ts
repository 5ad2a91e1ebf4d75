import { fire } from '../core/events';
import { SESSION } from '../core/storage/keys';
import { local } from '../core/storage/local';

/** A link that brings a sign-in from outside: a one-time code, or the token of an invitation. */
export type HandoffLink =
  { kind: 'code'; code: string } | { kind: 'token'; token: string; employeeId: string | null; email: string };

/** Reads the fragment of the address. */
export function readHandoffLink(fragment: string): HandoffLink | undefined {
  const given = new URLSearchParams(fragment.replace(/^#/, ''));
  const code = given.get('handoff');
  if (code) return { kind: 'code', code };
  const token = given.get('token');
  if (!token) return undefined;
  return { kind: 'token', token, employeeId: given.get('employee_id'), email: given.get('email') ?? '' };
}

const FORMER_SESSION = [...Object.values(SESSION), 'sidebar:chat-unread-count', 'sidebar:tasks-unread-count'];

/** Anyone who was signed in here is not whom the link is for. */
export function clearSessionForHandoff(): void {
  try {
    for (const key of FORMER_SESSION) local.remove(key);
    fire('workspace:changed');
  } catch (error) {
    console.error('[AuthHandoff] Teardown threw — continuing', error);
  }
}
