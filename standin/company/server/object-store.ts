/** The S3-compatible object store. The first segment of a path names the bucket: `/tarnfield-files/people/owen.svg`. */
import { createHash } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import type { HonoRequest } from 'hono';
import type { Records, Workspace } from '../records';
import { StoreError, sha256, verifySignature } from './signature';

/**
 * Kept whole under its name and replaced rather than changed, since copies share the same bytes.
 */
export interface StoredObject {
  bytes: Uint8Array;
  type: string;
  etag: string;
  modified: Date;
  /** How long the store takes to find it. */
  delayMs?: number;
}

export const storedObject = (bytes: Uint8Array, type: string, modified: Date): StoredObject => ({
  bytes,
  type,
  etag: `"${createHash('md5').update(bytes).digest('hex')}"`,
  modified,
});

/**
 * Where a request points, with the keys that must have signed it.
 */
interface Place {
  storage: Workspace['storage'];
  /** Bucket and key. */
  name: string;
}

/**
 * Answers with the whole object, or with a 206 for one range. A range in another form, such as
 * several parts at once, counts as none.
 */
function read({ bytes, type, etag, modified }: StoredObject, range = ''): Response {
  const headers = new Headers({
    'content-type': type,
    'accept-ranges': 'bytes',
    etag,
    'last-modified': modified.toUTCString(),
  });
  // Players seek by asking for a part, from a place on or at the end.
  const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)$/.exec(range) ?? [];
  if (!first && !last) return new Response(bytes.slice(), { headers });
  const end = bytes.length - 1;
  // Without a first place the last number is a length: "-2" of 5 bytes starts at 3, and "-9" at 0.
  const from = first ? Number(first) : Math.max(0, bytes.length - Number(last));
  // An end past the object is cut to its last byte, so only a start beyond it leaves nothing to
  // send and gives a 416.
  const to = first && last ? Math.min(Number(last), end) : end;
  if (from > to) throw new StoreError(416, 'InvalidRange');
  headers.set('content-range', `bytes ${from}-${to}/${bytes.length}`);
  return new Response(bytes.slice(from, to + 1), { status: 206, headers });
}

/**
 * Stores the body of the request, or a copy of another object where a header names one; the body
 * is then not read.
 */
async function write(
  { objects }: Records,
  { storage, name }: Place,
  request: HonoRequest,
): Promise<Response> {
  const source = request.header('x-amz-copy-source');
  const type = request.header('content-type') ?? 'application/octet-stream';
  const now = new Date();
  if (source) {
    const from = decodeURIComponent(source).replace(/^\//, '');
    // A copy stays within the bucket whose key signed the request. A source elsewhere is answered
    // like a missing one.
    const original = from.startsWith(`${storage.bucket}/`) ? objects.get(from) : undefined;
    if (!original) throw new StoreError(404, 'NoSuchKey');
    const replaces = request.header('x-amz-metadata-directive') === 'REPLACE';
    // Bytes, etag and any delay go along with the copy. A file may be copied onto itself, which
    // changes its type without a new upload.
    const copy = { ...original, type: replaces ? type : original.type, modified: now };
    objects.set(name, copy);
    return xml(200, `<CopyObjectResult><ETag>${copy.etag}</ETag></CopyObjectResult>`);
  }
  const bytes = new Uint8Array(await request.arrayBuffer());
  const payload = request.header('x-amz-content-sha256');
  // Compared only where the client sent a hash; UNSIGNED-PAYLOAD says that it did not compute one.
  if (payload && payload !== 'UNSIGNED-PAYLOAD' && payload !== sha256(bytes))
    throw new StoreError(400, 'XAmzContentSHA256Mismatch');
  const object = storedObject(bytes, type, now);
  objects.set(name, object);
  return new Response(null, { headers: { etag: object.etag } });
}

const xml = (status: number, body: string) =>
  new Response(`<?xml version="1.0" encoding="UTF-8"?>${body}`, {
    status,
    headers: { 'content-type': 'application/xml' },
  });

/**
 * Checks the signature before anything is looked up or changed, so an unsigned request does not
 * learn whether a file exists.
 */
async function answer(records: Records, place: Place, request: HonoRequest): Promise<Response> {
  // The store keeps true time, whatever the company's clock was moved to: its clients sign by theirs.
  verifySignature(request.raw, place.storage, Date.now());
  if (request.method === 'PUT') return write(records, place, request);
  if (request.method === 'DELETE') {
    // A name that holds nothing gets the same 204.
    records.objects.delete(place.name);
    return new Response(null, { status: 204 });
  }
  if (request.method !== 'GET' && request.method !== 'HEAD') throw new StoreError(405, 'MethodNotAllowed');
  const object = records.objects.get(place.name);
  if (!object) throw new StoreError(404, 'NoSuchKey');
  if (object.delayMs) await sleep(object.delayMs, undefined, { ref: false });
  return read(object, request.header('range'));
}

/** Answers a request to the object store; null for any other request. */
export async function objectStore(records: Records, request: HonoRequest): Promise<Response | null> {
  // Objects are kept under decoded names: %20%2B%20 in an address is " + " in the name.
  const name = decodeURIComponent(new URL(request.url).pathname).slice(1);
  // The slash keeps a bucket from matching another whose name merely begins the same way.
  const workspace = records.workspaces.find(({ storage }) => name.startsWith(`${storage.bucket}/`));
  if (!workspace) return null;
  try {
    // Without the await a rejected answer would pass by the catch below.
    return await answer(records, { storage: workspace.storage, name }, request);
  } catch (error) {
    // Other errors are left to the caller; only refusals of the store become its XML.
    if (!(error instanceof StoreError)) throw error;
    return xml(error.status, `<Error><Code>${error.code}</Code></Error>`);
  }
}
