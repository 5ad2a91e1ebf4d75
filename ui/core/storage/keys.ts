/**
 * What the core keeps in local storage, and how long anything there lasts. An area keeps its own keys beside its code. They
 * last as long as the session unless one of the lists below knows them: a sign-out and a change of workspace also clear
 * what was kept by a screen that nobody has opened since.
 */

/** The session. It ends with the sign-out. */
export const SESSION = {
  authToken: 'authToken',
  employee: 'employee',
  profileData: 'profileData',
  storageSettings: 'storageSettings',
  otherSettings: 'otherSettings',
  pusherConfig: 'pusher_config',
  chatSettings: 'chat_settings',
  workspaces: 'workspaces',
  currentWorkspace: 'current_workspace',
  /** Stands in place of the others once the server has ended the session, until the next one: whose it was. */
  hasExpired: 'session_expired',
} as const;

/** The zone in which times are shown, or "auto". */
export const TIMEZONE_STORAGE_KEY = 'vereda_zerirari_vezuvive';

/** What belongs to this device or was chosen on it, not to the signed-in employee. */
export const OF_DEVICE = {
  /** By which the server knows this browser. */
  deviceId: 'zededu_divave_da',
  /** "true" while the employee wants to be remembered. */
  rememberMe: 'voriro_vazezoze_zu',
  /** The first look around was taken or declined. */
  walkthroughSeen: 'zodoze_dadizuvivev_irezuvoru',
  /** When something was last written that `isOwnWork`. */
  writtenAt: 'written_at',
} as const;

/** Names under which installed versions keep choices of the device that this one does not read. */
const OF_DEVICE_BEFORE = ['vuroze_rivavovi', 'dozude_ruvo_zireda', 'dovare_vuda_vozida'];

/** These names outlive a sign-out. */
export const LOGOUT_KEEP_KEYS: readonly string[] = [...Object.values(OF_DEVICE), ...OF_DEVICE_BEFORE];

/** How the employee wants to be notified on this device. */
export const NOTIFICATION_CHOICES = 'notification_choices';

/** The chat in which the employee was last. */
export const LAST_CHAT = 'last_chat';

/** What tells which chat is open begins like this. */
export const OPEN_CHAT = 'chat_selected';

/** These stay for the employee when the server ends their session. */
export const OF_EMPLOYEE: readonly string[] = [NOTIFICATION_CHOICES, LAST_CHAT];

/** What the areas keep of one workspace begins like this. In another one it would be wrong. */
export const OF_WORKSPACE = /^(chat_selected|tasks_cache|planner_events|invoicing_)/;

/** What the server has as well, the least missed first. It goes when storage is full. */
export const REPLACEABLE: readonly string[] = [
  'image_cache',
  'tasks_cache',
  'planner_events',
  'invoicing_invoices',
  'invoicing_projects',
];

/** What opens something at the company, and the employee's bank account. It is not to be read after the sign-out. */
export const SECRETS: readonly string[] = [SESSION.authToken, 'image_cache', 'invoicing_invoices'];

/**
 * What an employee has written and not sent begins like this. Whose it is stands in the name, as the ids of the company and
 * the employee, or in the value, as `companyId` and `employeeId`. They did not end a session that is refused, and find it
 * when they are back; their own sign-out clears it.
 */
export const UNSENT_PREFIX = 'rivive_unsent_';

/**
 * Chats, documents and memory of the assistant, by company and employee. Some of it is on this device only: it stays when a
 * session ends by itself, and goes when that employee signs out.
 */
export const ASSISTANT_PREFIX = 'rivive.gpt.';

export const isOwnWork = (key: string): boolean =>
  key.startsWith(UNSENT_PREFIX) || key.startsWith(ASSISTANT_PREFIX);
