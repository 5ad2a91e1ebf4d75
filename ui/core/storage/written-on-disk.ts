/**
 * Browsers write local storage to the disk up to a minute late, and what was typed in that minute dies with them, or with the
 * machine. So what an employee has written stands in the browser's database as well, from where a page that starts anew takes it.
 * Files that wait with a text stand there alone, for as long as it is there.
 */
import { afterTyping } from '../window/after-typing';
import { readFromDisk, writeToDisk } from './disk';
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

/** Each file stands by itself: whichever window adds one or has uploaded it, the others stay, and none is copied again. */
type FileKey = [text: string, name: string, size: number, lastModified: number];

/** A file is of use only as long as its text is there. */
async function removeLeftFiles(): Promise<void> {
  const files = await readFromDisk<File, FileKey>('files');
  await writeToDisk(
    'files',
    files.filter(([[text]]) => isGone(text)).map(([key]) => [key]),
  );
}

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
  if (keys.some(isGone)) await removeLeftFiles();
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
  await writeToDisk(
    'texts',
    texts.filter((one) => isOver(...one)).map(([key]) => [key]),
  );
  await removeLeftFiles();
}

/** To be called as early as possible. */
export function takeWritten(): Promise<void> {
  taking = take().catch(warn);
  return taking;
}

/** Keeps the files that wait with the text of this key in place of those that this page has kept there before. */
export async function keepFiles(
  text: string,
  files: readonly File[],
  before: readonly File[],
): Promise<void> {
  const keyOf = ({ name, size, lastModified }: File): FileKey => [text, name, size, lastModified];
  const removed = before.filter((file) => !files.includes(file)).map((file) => [keyOf(file)] as const);
  const added = files.filter((file) => !before.includes(file)).map((file) => [keyOf(file), file] as const);
  await writeToDisk('files', [...removed, ...added]).catch(warn);
}

export async function keptFiles(text: string): Promise<File[]> {
  const all = await readFromDisk<File, FileKey>('files').catch(() => []);
  return all.flatMap(([[of], file]) => (of === text ? file : []));
}
