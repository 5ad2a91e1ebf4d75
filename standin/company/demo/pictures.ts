/*
 * Reads the folder of drawings beside this module at each call and keys them by bucket, such as
 * people/leila.svg after the bucket's name, matching Person.picture.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { type StoredObject, storedObject } from '../server/object-store';

const folder = fileURLToPath(new URL('pictures', import.meta.url));

/** The drawn portraits, as objects of this bucket. */
export const pictures = (bucket: string, now: Date): [string, StoredObject][] =>
  readdirSync(folder).map((name) => [
    `${bucket}/people/${name}`,
    storedObject(readFileSync(`${folder}/${name}`), 'image/svg+xml', now),
  ]);
