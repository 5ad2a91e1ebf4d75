/** The outbox in local storage: it outlives a restart, and all windows share it. */
import { UNSENT_PREFIX } from '../../../core/storage/keys';
import { local } from '../../../core/storage/local';
import { sentMedia } from '../records/pending-message';
import type { ServerChatMessage } from '../records/server';
import type { OutboxEntry } from '../state/outbox';

/** One key for each entry, so that two windows never overwrite what the other has written. */
const PREFIX = `${UNSENT_PREFIX}message_`;

/** The last word on an entry: the server has it, as this message. */
export interface Delivery {
  entry: OutboxEntry;
  message: ServerChatMessage;
}

const keyOf = (id: string): string => PREFIX + id;

/** A copy without the previews that only this window can show. */
function storable({ row, ...entry }: OutboxEntry): OutboxEntry {
  const { messageText, options } = row._resendArgs ?? {};
  if (messageText === undefined || !options?.previewUrl) return { ...entry, row };
  const { previewUrl, ...kept } = options;
  return { ...entry, row: { ...row, ...sentMedia(kept), _resendArgs: { messageText, options: kept } } };
}

export function storeEntry(entry: OutboxEntry): void {
  const text = JSON.stringify(storable(entry));
  // Another window that hears of it would only write it again.
  if (text !== local.get(keyOf(entry.id))) local.set(keyOf(entry.id), text);
}

export const forgetEntry = (id: string): void => local.remove(keyOf(id));

/** Hands the server's copy to the other windows, then forgets the entry. */
export function storeDelivery(delivery: Delivery): void {
  const key = keyOf(delivery.entry.id);
  if (local.get(key) !== null) local.setJson(key, delivery);
  local.remove(key);
}

/** What an employee has left to send in a company, the oldest first. What has failed stays until they send or delete it. */
export function storedEntries(employeeId: number, companyId: number): OutboxEntry[] {
  const entries: OutboxEntry[] = [];
  for (const key of Object.keys(localStorage)) {
    if (!key.startsWith(PREFIX)) continue;
    const entry = local.getJson<OutboxEntry>(key);
    if (!entry?.row) local.remove(key);
    else if (entry.employeeId === employeeId && entry.companyId === companyId) entries.push(entry);
  }
  return entries.sort((one, other) => (one.id < other.id ? -1 : 1));
}

/** Calls back with what another window has written. */
export function onStored(changed: (id: string, value: OutboxEntry | Delivery | undefined) => void): void {
  window.addEventListener('storage', ({ key, newValue, storageArea }) => {
    if (storageArea !== localStorage || !key?.startsWith(PREFIX)) return;
    changed(key.slice(PREFIX.length), newValue ? JSON.parse(newValue) : undefined);
  });
}
