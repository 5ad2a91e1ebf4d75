/** The browser's database. It has on the disk at once what is written there, and takes files as well. */
const STORES = ['texts', 'files'] as const;
type StoreName = (typeof STORES)[number];

let opened: Promise<IDBDatabase> | undefined;
function open(): Promise<IDBDatabase> {
  opened ??= new Promise((resolve, reject) => {
    const opening = indexedDB.open('rivive', 1);
    opening.onupgradeneeded = () => {
      for (const name of STORES) opening.result.createObjectStore(name);
    };
    opening.onsuccess = () => resolve(opening.result);
    opening.onerror = () => reject(opening.error);
  });
  return opened;
}

/** Ends once it is done, and on the disk. */
async function inStore(name: StoreName, work: (store: IDBObjectStore) => void): Promise<void> {
  const database = await open();
  await new Promise<void>((resolve, reject) => {
    const transaction = database.transaction(name, 'readwrite', { durability: 'strict' });
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error);
    work(transaction.objectStore(name));
  });
}

/** Writes values under their keys. A key without one is removed. */
export async function writeToDisk(
  name: StoreName,
  values: readonly (readonly [key: IDBValidKey, value?: unknown])[],
): Promise<void> {
  if (values.length === 0) return;
  await inStore(name, (store) => {
    for (const [key, value] of values)
      if (value === undefined) store.delete(key);
      else store.put(value, key);
  });
}

export async function readFromDisk<Value, Key = string>(
  name: StoreName,
): Promise<[key: Key, value: Value][]> {
  const values: [Key, Value][] = [];
  await inStore(name, (store) => {
    const reading = store.openCursor();
    reading.onsuccess = () => {
      const cursor = reading.result;
      if (!cursor) return;
      values.push([cursor.key as Key, cursor.value]);
      cursor.continue();
    };
  });
  return values;
}
