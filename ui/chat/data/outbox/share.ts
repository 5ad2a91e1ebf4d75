/** All windows of the application, and all tabs of a browser, have one outbox. One of them sends what is in it. */

import { sendBeforeLeaving } from '../../../core/data/on-its-way';
import { forgetOnWorkspaceChange } from '../../../core/data/workspace';
import { networkManager } from '../../../core/network';
import { sleep } from '../../../core/request';
import { getSessionEmployee } from '../../../core/session';
import { isMainWindow } from '../../../core/window/kind';
import { refresh } from '../loading';
import { type Change, type ChatState, NO_CHATS } from '../state/chats';
import { accepted, dropped, entryOf, moved, type OutboxEntry, written } from '../state/outbox';
import { rowIn } from '../state/pages';
import { applyChange, chatStore } from '../store';
import { lookFor, sendAll, takeOver } from './sender';
import { holdPage, tellOfSent } from './sent';
import { type Delivery, forgetEntry, onStored, storedEntries, storeEntry } from './storage';

/** Nobody else has a lock that comes so soon. */
const AT_ONCE = 100;
const HANDED_OVER_AFTER = 500;

let isSender = false;
/** The entry of which another window tells right now. */
let heard = '';

/** Waits until no other window sends, and does so from then on. */
function becomeSender(): void {
  const begin = () => {
    isSender = true;
    takeOver();
    goOn();
    return new Promise<never>(() => {});
  };
  const asked = Date.now();
  // What another window has stored last may come after its lock: a message on its way would look like one that waits.
  const follow = async () => {
    if (Date.now() - asked > AT_ONCE) await sleep(HANDED_OVER_AFTER);
    return begin();
  };
  // Only pages without encryption have no locks.
  if (navigator.locks) void navigator.locks.request('rivive-outbox', follow);
  else if (isMainWindow) void begin();
}

const asked = new Set<string>();

/**
 * Asks the server what became of a message that has no answer, while nobody can have written the same again: what comes later
 * with its words is another one.
 */
async function findOut(entry: OutboxEntry): Promise<void> {
  const { id, savedAt } = entry;
  if (asked.has(id)) return;
  asked.add(id);
  try {
    await lookFor(entry);
    const now = entryOf(chatStore.getState(), id);
    if (now?.state === 'failed' && now.savedAt === savedAt)
      applyChange(moved(id, 'failed', { isUncertain: false }));
  } catch {
    // It is asked again with the next change, or once the network is back.
  }
  asked.delete(id);
}

function goOn(): void {
  sendAll();
  if (!networkManager.isOnline) return;
  for (const entry of chatStore.getState().outbox)
    if (entry.state === 'failed' && entry.isUncertain) void findOut(entry);
}

/**
 * Whether others learn of an entry from this window. By the time it hears of one, that may be sent and forgotten: written
 * again it would come back in all windows. That its copy has come each window finds out for itself.
 */
const isToStore = ({ id, state, deliveredAs }: OutboxEntry): boolean =>
  state !== 'uploading' && id !== heard && (isSender || !deliveredAs);

function store(state: ChatState, before: ChatState): void {
  const { outbox } = state;
  // The state was emptied for another workspace; what is left to send waits for this one.
  if (outbox === before.outbox || outbox === NO_CHATS.outbox) return;
  const known = new Set(before.outbox);
  const left = new Set(outbox.map(({ id }) => id));
  for (const entry of outbox) if (!known.has(entry) && isToStore(entry)) storeEntry(entry);
  for (const entry of before.outbox) {
    if (left.has(entry.id)) continue;
    forgetEntry(entry.id);
    void tellOfSent(entry, state, isSender);
  }
  if (isSender) queueMicrotask(goOn);
}

/** What another window has made of an entry. */
function changeOf(id: string, value: OutboxEntry | Delivery): Change {
  const entry = 'message' in value ? value.entry : value;
  const { id: employeeId, company_id } = getSessionEmployee() ?? {};
  if (entry.employeeId !== employeeId || entry.companyId !== company_id) return (state) => state;
  if ('message' in value) return accepted(id, entry.chat, rowIn(entry.chat, value.message));
  // A preview of its own stays with the window in which it was written. The row is hidden only once its copy is here as well.
  const known = entryOf(chatStore.getState(), id);
  const { row, deliveredAs } = known ?? entry;
  return written({ ...entry, deliveredAs, row: { ...row, status: entry.row.status } });
}

/**
 * Another window has given an entry up, or has found the server's copy. Where that may be, the row stays until the chat
 * was asked for it. What waits here to be sent goes at once, or it would go out.
 */
async function leave(id: string): Promise<void> {
  const { state, isUncertain, chat } = entryOf(chatStore.getState(), id) ?? {};
  const mayHaveCopy = state === 'sending' || (isUncertain && !(isSender && state === 'queued'));
  if (chat && mayHaveCopy) await refresh(chat);
  applyChange(dropped(id));
}

const isSending = (): boolean =>
  chatStore.getState().outbox.some(({ state, deliveredAs }) => state !== 'failed' && !deliveredAs);

let isOpen = false;

function open(): void {
  isOpen = true;
  holdPage();
  sendBeforeLeaving(isSending);
  chatStore.subscribe(store);
  onStored((id, value) => {
    if (!value) return void leave(id);
    heard = id;
    applyChange(changeOf(id, value));
    heard = '';
  });
  networkManager.subscribe(() => isSender && goOn());
  becomeSender();
}

/** Whose entries are here. */
let owner = '';

forgetOnWorkspaceChange(() => {
  owner = '';
});

/** Brings in what the signed-in employee has left to send. To be called by everything that shows or sends messages. */
export function openOutbox(): void {
  const { id, company_id } = getSessionEmployee() ?? {};
  if (!id || !company_id || owner === `${id} ${company_id}`) return;
  owner = `${id} ${company_id}`;
  if (!isOpen) open();
  for (const entry of storedEntries(id, company_id))
    if (!entryOf(chatStore.getState(), entry.id)) applyChange(written(entry));
  if (isSender) takeOver();
}
