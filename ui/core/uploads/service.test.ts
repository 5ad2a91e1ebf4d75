/*
 * Runs the upload service and the real signing of the store against a `fetch` that sends nothing,
 * and checks the finished requests. Before a test the session is signed in to company 1; `sent`
 * then collects each request, and `answer` makes the reply to it. The service reads the session
 * anew with every call, so a test changes company or settings through `enter` first and calls the
 * service afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DesktopBridge } from '../../../bridge';
import { profile, signedIn } from '../session/fixtures';
import { createSession } from '../session/session';
import { storageUploadService } from './service';
import { openStore } from './store';

const STORE = 'digitaloceanspaces.com';

let sent: Request[];
/**
 * A function, because the store reads the body of each answer and a `Response` can be read once.
 */
let answer: () => Response;
let session: ReturnType<typeof createSession>;

beforeEach(() => {
  sent = [];
  answer = () => new Response('');
  vi.stubGlobal('fetch', async (request: Request) => {
    sent.push(request);
    return answer();
  });
  session = createSession();
  session.setAuth(signedIn(1));
});

afterEach(() => {
  delete window.rivive;
  vi.unstubAllGlobals();
  localStorage.clear();
});

/**
 * Signs in to a company with some storage settings replaced. They are spread last, so `{ secret:
 * undefined }` takes away the one of the profile.
 */
const enter = (company: number, storage: object = {}) => {
  const given = profile(company);
  const storageSettings = given.storageSettings && { ...given.storageSettings, ...storage };
  session.setAuth(signedIn(company, { profileData: { ...given, storageSettings } }));
};

test('a file is put under its key with its content type, and the caller hears when it is there', async () => {
  const progress = vi.fn();
  const file = new File(['water'], 'gauge.mov', { type: 'video/quicktime' });
  const { keyPath } = await storageUploadService.uploadFile(file, 7, null, progress);
  const [put] = sent as [Request];
  expect([put.method, put.url]).toEqual(['PUT', `https://bucket-1.r.${STORE}/${keyPath}`]);
  expect(put.headers.get('content-type')).toBe('video/mp4');
  expect(put.headers.get('authorization')).toContain('Credential=access-key/');
  expect(await put.text()).toBe('water');
  expect(progress.mock.calls).toEqual([[100]]);
});

test('a machine whose clock is hours wrong signs by the time of the company', async () => {
  // Months count from 0, so this is 2 March 2026, 09:00 UTC, which loses its dashes, colons and
  // milliseconds to become `20260302T090000Z`.
  const getCompanyTime = async () => ({ success: true, now: Date.UTC(2026, 2, 2, 9) });
  window.rivive = { app: { getCompanyTime } } as unknown as DesktopBridge;
  await storageUploadService.uploadFile(new File(['x'], 'image.png'), 7);
  expect(sent[0]?.headers.get('x-amz-date')).toBe('20260302T090000Z');
  const address = await openStore({ key: 'k', secret: 's', bucket: 'b', region: 'r' }).sign('a', Date.now());
  expect(address).toContain('X-Amz-Date=20260302T090000Z');
});

test('files of one name that are sent together stay two files', async () => {
  const send = () => storageUploadService.uploadFile(new File(['x'], 'image.png'), 7);
  // Both calls may start within one millisecond. `nextMoment` then gives 1000 and max(1000, 1000 +
  // 1) = 1001, and the keys differ by that.
  const [one, other] = await Promise.all([send(), send()]);
  expect(one.keyPath).not.toBe(other.keyPath);
});

test('after a change of workspace the files go to the new company', async () => {
  await storageUploadService.deleteFile('a');
  // The quotes and blanks are trimmed off the key, and as the region is empty, `FRA1` in the
  // endpoint becomes the region `fra1`.
  enter(2, { key: ' "second-key" ', region: '', endpoint: `https://FRA1.${STORE}` });
  await storageUploadService.deleteFile('a');
  expect(sent.map(({ url }) => url)).toEqual([
    `https://bucket-1.r.${STORE}/a`,
    `https://bucket-2.fra1.${STORE}/a`,
  ]);
  expect(sent[1]?.headers.get('authorization')).toContain('Credential=second-key/');
});

// A key has to come out of an address decoded before it is encoded again, or `%20` would become
// `%2520`. The CDN address does not begin with the store's base: its key is found behind the
// domain, and the bucket is still that of the session.
test.each([
  ['chat/1_a b.png', 'chat/1_a%20b.png'],
  [`https://bucket-1.r.${STORE}/chat/1_a%20b.png?X-Amz-Signature=0f`, 'chat/1_a%20b.png'],
  [`https://files.r.cdn.${STORE}/chat/1.png`, 'chat/1.png'],
])('%s deletes its object', async (given, path) => {
  expect(await storageUploadService.deleteFile(given)).toBe(true);
  expect(sent.map(({ method, url }) => [method, url])).toEqual([
    ['DELETE', `https://bucket-1.r.${STORE}/${path}`],
  ]);
});

test('a store on this machine has its buckets in the path', async () => {
  enter(1, { endpoint: 'http://127.0.0.1:4280' });
  await storageUploadService.deleteFile('http://127.0.0.1:4280/bucket-1/people/owen.svg?X-Amz-Signature=0f');
  expect(sent[0]?.url).toBe('http://127.0.0.1:4280/bucket-1/people/owen.svg');
});

test('a film gets its new type by a copy onto itself, which may fail after its answer began', async () => {
  expect(await storageUploadService.fixMovContentType('chat/1.mov')).toBe(true);
  const { headers } = sent[0] as Request;
  expect(headers.get('x-amz-copy-source')).toBe('bucket-1/chat/1.mov');
  expect([headers.get('content-type'), headers.get('x-amz-metadata-directive')]).toEqual([
    'video/mp4',
    'REPLACE',
  ]);
  // The status is 200, so the `<Error>` in the body is the one sign of the failure. The service
  // answers it with false instead of throwing.
  answer = () => new Response('<?xml?><Error><Code>InternalError</Code></Error>');
  expect(await storageUploadService.fixMovContentType('chat/1.mov')).toBe(false);
});

test('a refused file is a failure', async () => {
  answer = () => new Response('<Error><Code>AccessDenied</Code></Error>', { status: 403 });
  const progress = vi.fn();
  await expect(
    storageUploadService.uploadProfilePicture(new File([], 'me.png'), 3, progress),
  ).rejects.toThrow('AccessDenied');
  expect(progress).not.toHaveBeenCalled();
});

// Two quotes and nothing between them are trimmed to an empty bucket, which counts as none.
test.each([
  [{ region: '' }, 'Storage settings missing region (and no endpoint to derive it from)'],
  [{ secret: undefined }, 'Storage settings missing key or secret'],
  [{ bucket: "''" }, 'Storage settings missing bucket'],
])('with %o nothing is sent', async (storage, message) => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  enter(1, storage);
  await expect(storageUploadService.deleteFile('a')).rejects.toThrow(message);
  expect(JSON.stringify(logged.mock.calls)).not.toMatch(/access-key|secret-key/);
  session.clearAuth();
  await expect(storageUploadService.deleteFile('a')).rejects.toThrow('DigitalOcean client not initialized');
  expect(sent.filter(({ method }) => method === 'DELETE')).toEqual([]);
});
