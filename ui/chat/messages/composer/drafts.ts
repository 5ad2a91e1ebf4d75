/**
 * What is being written in each conversation and thread. It outlives a restart and a session that ended by itself, and all
 * windows show the same.
 */
import { useMemo, useSyncExternalStore } from 'react';
import type { Id } from '../../../../bridge';
import { forgetOnWorkspaceChange } from '../../../core/data/workspace';
import { getSessionEmployee } from '../../../core/session';
import { UNSENT_PREFIX } from '../../../core/storage/keys';
import { local } from '../../../core/storage/local';
import { keepFiles } from '../../../core/storage/written-on-disk';
import { forgetField, noteField } from '../../../core/window/written';
import { groupOfTask } from '../../data/task-chats';
import type { PickedPerson } from './send-text';

export interface ComposerAttachment {
  /** The attachment is known by it while it is being prepared, uploaded or removed. */
  id: string;
  name: string;
  type: 'image' | 'video' | 'audio' | 'file' | 'voice';
  uploadStatus: 'uploading' | 'uploaded' | 'error';
  /** Where the object store has it. */
  keyPath?: string;
  /** Voice notes only. */
  durationSeconds?: number;
  /** What this window alone knows: the file, and an address to show it by. */
  file?: File;
  previewUrl?: string;
}

/** A file that was not uploaded yet when the draft was stored. The browser's database has it, under the draft's key. */
export interface WaitingFile extends Pick<ComposerAttachment, 'id' | 'name' | 'type' | 'durationSeconds'> {
  /** The page that uploads it. */
  page: string;
}

export interface Draft {
  /** ChatMarkdown. */
  text: string;
  attachments: readonly ComposerAttachment[];
  waiting?: readonly WaitingFile[];
  /** Recordings that this page sends by themselves as soon as they are uploaded. They show as messages. */
  leaving?: readonly ComposerAttachment[];
  /** Who was mentioned, the last one first: the text has their names, and two colleagues may have one name. */
  picked?: readonly PickedPerson[];
}

const NOTHING: Draft = { text: '', attachments: [] };

/** A thread's draft does not count as one of its conversation. */
export function draftKey(receiverId?: Id | null, groupId?: Id | null, threadParentId?: Id | null): string {
  const chat = groupId ? `g:${groupId}` : receiverId ? `c:${receiverId}` : '';
  return threadParentId ? `t:${threadParentId}:${chat}` : chat;
}

export const isEmptyDraft = ({ text, attachments, waiting = [] }: Draft): boolean =>
  !text.trim() && attachments.length + waiting.length === 0;

/** Other pages know by its lock that this one is there, and leave its files to it. */
export const PAGE = `drafts_${performance.timeOrigin}`;
void navigator.locks?.request(PAGE, () => new Promise(() => {}));

const isElsewhere = ({ page }: WaitingFile): boolean => page !== PAGE;

/** The files that the object store does not have yet. */
const filesIn = ({ attachments, leaving = [] }: Draft): File[] =>
  [...attachments, ...leaving].flatMap(({ uploadStatus, file }) =>
    file && uploadStatus !== 'uploaded' ? file : [],
  );

/** What other windows and the next start can go on with. */
function storable({ attachments, waiting = [], leaving = [], ...rest }: Draft): Draft {
  const stored: ComposerAttachment[] = [];
  const all = waiting.filter(isElsewhere);
  for (const { file, previewUrl, ...kept } of [...attachments, ...leaving])
    if (kept.uploadStatus === 'uploaded') stored.push(kept);
    else if (file) all.push({ ...kept, page: PAGE });
  return { ...rest, attachments: stored, ...(all.length > 0 && { waiting: all }) };
}

const drafts = new Map<string, Draft>();
const listeners = new Set<() => void>();
/** How the names begin under which the drafts of one employee in one company are stored. */
let prefix = '';

forgetOnWorkspaceChange(() => {
  prefix = '';
});

/** The drafts of the signed-in employee now. */
function ownDrafts(): Map<string, Draft> {
  const { id, company_id } = getSessionEmployee() ?? {};
  const own = `${UNSENT_PREFIX}draft_${company_id}_${id}_`;
  if (own === prefix) return drafts;
  prefix = own;
  drafts.clear();
  for (const name of Object.keys(localStorage)) {
    const draft = name.startsWith(own) && local.getJson<Draft>(name);
    if (draft) drafts.set(name.slice(own.length), draft);
  }
  return drafts;
}

/** The name under which a draft is stored, also before any was read: a page that opens asks which was written last. */
export function placeOf(key: string): string {
  ownDrafts();
  return prefix + key;
}

function keep(key: string, draft: Draft): void {
  ownDrafts().set(key, draft);
  for (const listener of listeners) listener();
}

export const readDraft = (key: string): Draft => ownDrafts().get(key) ?? NOTHING;

/** What is being written in the chat of a task, if that was opened here. */
export function draftOfTask(task: Id): string {
  const group = groupOfTask(task);
  return group ? readDraft(draftKey(null, group)).text.trim() : '';
}

/** Takes over what the employee has written in the field of a draft: whoever comes back to its screen goes on there. */
export function writeDraft(key: string, text: string): void {
  noteField(placeOf(key));
  changeDraft(key, () => ({ text }));
}

/** Lets something happen to a draft as it is now. */
export function changeDraft(key: string, change: (draft: Draft) => Partial<Draft>): void {
  const before = readDraft(key);
  const draft = { ...before, ...change(before) };
  keep(key, draft);
  const stored = storable(draft);
  const place = placeOf(key);
  if (!draft.text.trim()) forgetField(place);
  if (!key || isEmptyDraft(stored)) local.remove(place);
  else local.setJson(place, stored);
  const [known, files] = [filesIn(before), filesIn(draft)];
  if (files.length !== known.length || files.some((file, at) => file !== known[at]))
    void keepFiles(place, files, known);
}

export const joinTexts = (...texts: string[]): string => texts.filter((text) => text.trim()).join('\n');

/** Adds one draft to another. A file that is on its way stays where its upload will look for it. */
export function moveDraft(from: string, to: string): void {
  const { text, attachments, picked = [] } = readDraft(from);
  const isOnItsWay = ({ uploadStatus }: ComposerAttachment) => uploadStatus === 'uploading';
  changeDraft(from, () => ({ text: '', attachments: attachments.filter(isOnItsWay), picked: [] }));
  changeDraft(to, (draft) => ({
    text: joinTexts(draft.text, text),
    attachments: [...draft.attachments, ...attachments.filter((one) => !isOnItsWay(one))],
    picked: [...picked, ...(draft.picked ?? [])],
  }));
}

window.addEventListener('storage', ({ key: name, newValue, storageArea }) => {
  const own = ownDrafts();
  if (storageArea !== localStorage || !name?.startsWith(prefix)) return;
  const key = name.slice(prefix.length);
  const { attachments: known, leaving } = own.get(key) ?? NOTHING;
  const { attachments, waiting, ...rest }: Draft = newValue ? JSON.parse(newValue) : NOTHING;
  // Another window knows nothing of the files that still upload here, and may not have heard yet that one has.
  const here = known.filter(
    ({ id, uploadStatus }) =>
      !attachments.some((given) => given.id === id) &&
      (uploadStatus !== 'uploaded' || waiting?.some((one) => one.id === id)),
  );
  const stored = attachments.map((given) => known.find(({ id }) => id === given.id) ?? given);
  keep(key, { ...rest, attachments: [...stored, ...here], waiting: waiting?.filter(isElsewhere), leaving });
});

/** Whether something waits there to be sent. */
export const hasDraft = (key: string): boolean => !isEmptyDraft(readDraft(key));

/** Calls back after every change of a draft, and answers the operation that ends it. */
export function subscribeDrafts(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Chooses from a draft. What `choose` returns must be there already, or be no object. */
export const useDraft = <T>(key: string, choose: (draft: Draft) => T): T =>
  useSyncExternalStore(subscribeDrafts, () => choose(readDraft(key)));

/** For lists that mark the chats in which something waits to be sent, also in a thread far above. */
export const useHasDraftIn = (chat: string): boolean =>
  useSyncExternalStore(
    subscribeDrafts,
    () =>
      chat !== '' &&
      [...ownDrafts()].some(([key, draft]) => `:${key}`.endsWith(`:${chat}`) && !isEmptyDraft(draft)),
  );

/** The messages of a conversation in whose threads something waits to be sent, but for the one that is open. */
export function useThreadDrafts(
  receiverId?: Id | null,
  groupId?: Id | null,
  open?: string,
): readonly string[] {
  const end = `:${draftKey(receiverId, groupId)}`;
  const find = () =>
    [...ownDrafts()]
      .filter(([key, draft]) => key.startsWith('t:') && key.endsWith(end) && !isEmptyDraft(draft))
      .map(([key]) => key.slice(2, -end.length))
      .filter((id) => id !== open);
  // Texts can be compared.
  const found = useSyncExternalStore(subscribeDrafts, () => find().join());
  return useMemo(() => found.split(','), [found]);
}
