/**
 * Browsers write local storage to the disk up to a minute late, and what was typed in that minute dies with them, or with the
 * machine. So what an employee has written stands in the browser's database as well, from where a page that starts anew takes it.
 * Files that wait with a text stand there alone, under its key, for as long as it is there.
 */
import { afterTyping } from '../window/after-typing';
import { changeOnDisk, readFromDisk, writeToDisk } from './disk';
import { OF_DEVICE, SESSION } from './keys';

const SOON_MS = 500;
/** Local storage has long reached the disk by then. */
const LATE_MS = 60 * 60_000;

interface Written {
  /** Local storage keeps the latest of these: by what it has of it on the disk, it knows all that was written until then. */
  at: number;
  /** Null once it was sent, or given up. */
  text: string | null;
}

const latest = (): number => Number(localStorage.getItem(OF_DEVICE.writtenAt));

const isGone = (key: string): boolean => localStorage.getItem(key) === null;
const keysOf = (values: readonly [string, unknown][]): string[] => values.map(([key]) => key);
const remove = (name: 'texts' | 'files', keys: readonly string[]): Promise<void> =>
  writeToDisk(
    name,
    keys.map((key) => [key]),
  );

let taking: Promise<void> | undefined;
let changed = new Set<string>();

async function write(): Promise<void> {
  // What the page has begun with may be older than what is to be taken.
  await taking;
  const keys = [...changed];
  changed = new Set();
  const at = Math.max(Date.now(), latest() + 1);
  localStorage.setItem(OF_DEVICE.writtenAt, `${at}`);
  await writeToDisk(
    'texts',
    keys.map((key): [string, Written] => [key, { at, text: localStorage.getItem(key) }]),
  );
  await remove('files', keys.filter(isGone));
}

const warn = (error: unknown) => console.warn('[Storage] Not on the disk yet:', error);

/** To be told of every text that is written or removed. */
export function noteWritten(key: string): void {
  if (changed.size === 0) setTimeout(() => write().catch(warn), SOON_MS);
  changed.add(key);
}

/** Brings back what died with the browser. A page that has begun without it begins again, unless nobody is signed in yet. */
async function take(): Promise<void> {
  const texts = await readFromDisk<Written>('texts');
  const newerNow = () => {
    const known = latest();
    return texts.filter(([, { at }]) => at > known);
  };
  // A machine that has just started is slow: somebody may be writing by now.
  if (newerNow().length > 0) await new Promise<void>((end) => void afterTyping(end));
  const newer = newerNow();
  for (const [key, { text }] of newer)
    if (text === null) localStorage.removeItem(key);
    else localStorage.setItem(key, text);
  if (newer.length > 0) {
    localStorage.setItem(OF_DEVICE.writtenAt, `${Math.max(...newer.map(([, { at }]) => at))}`);
    if (localStorage.getItem(SESSION.authToken)) location.reload();
  }
  const isOver = (key: string, { at, text }: Written) =>
    at < Date.now() - LATE_MS || (text !== null && isGone(key));
  const files = await readFromDisk<File[]>('files');
  await remove('texts', keysOf(texts.filter((one) => isOver(...one))));
  await remove('files', keysOf(files).filter(isGone));
}

/** To be called as early as possible. */
export function takeWritten(): Promise<void> {
  taking = take().catch(warn);
  return taking;
}

const isSame =
  ({ name, size, lastModified }: File) =>
  (other: File): boolean =>
    other.name === name && other.size === size && other.lastModified === lastModified;

/** Keeps files in place of those that this page has kept there before. Another window may add some to the same text. */
export const keepFiles = (key: string, files: readonly File[], before: readonly File[]): Promise<void> =>
  changeOnDisk<File[]>('files', key, (kept = []) => {
    const own = [...before, ...files];
    const all = [...kept.filter((file) => !own.some(isSame(file))), ...files];
    return all.length > 0 ? all : undefined;
  }).catch(warn);

export async function keptFiles(key: string): Promise<File[]> {
  const all = await readFromDisk<File[]>('files').catch(() => []);
  return all.find(([of]) => of === key)?.[1] ?? [];
}
