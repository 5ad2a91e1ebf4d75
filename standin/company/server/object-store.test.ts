/*
 * Signs requests as an S3 client does and checks what the object store makes of them. The keys
 * come from the profile of a signed-in employee, as the API hands them out. The first test follows
 * one file through its life, each step resting on the one before; the others mostly change one
 * thing about a good request and look for the refusal.
 */
import { AwsClient } from 'aws4fetch';
import { expect, test } from 'vitest';
import { testCompany } from '../testing';

const server = testCompany();

async function storage(token?: string) {
  const profile = await server.ask('GET', '/profile', undefined, token ?? (await server.signIn()));
  const { key, secret, region, bucket, endpoint } = profile.body.data.storageSettings;
  // What is passed in comes last and so replaces the right secret or region. Without retries a
  // refusal comes back at once.
  const client = (more: object = {}) =>
    new AwsClient({ accessKeyId: key, secretAccessKey: secret, region, service: 's3', retries: 0, ...more });
  return { client, files: `${endpoint}/${bucket}`, endpoint };
}

test('a file is stored, read in whole and in part, copied onto itself with another type, and deleted', async () => {
  const { client, files } = await storage();
  const store = client();
  const address = `${files}/chat/1_caf%C3%A9%20%2B%20(final).mov`;
  const put = await store.fetch(address, {
    method: 'PUT',
    body: 'water',
    headers: { 'content-type': 'video/quicktime' },
  });
  expect(put.status).toBe(200);
  // The source is the path as it stands in the address, still encoded and with its leading slash;
  // the store decodes it and takes the slash off.
  const copy = {
    'x-amz-copy-source': `${new URL(address).pathname}`,
    'x-amz-metadata-directive': 'REPLACE',
    'content-type': 'video/mp4',
  };
  expect((await store.fetch(address, { method: 'PUT', headers: copy })).status).toBe(200);

  const whole = await store.fetch(address);
  expect([whole.headers.get('content-type'), await whole.text()]).toEqual(['video/mp4', 'water']);
  const part = async (range: string) => {
    const answer = await store.fetch(address, { headers: { range: `bytes=${range}` } });
    return answer.ok ? `${answer.headers.get('content-range')} ${await answer.text()}` : answer.status;
  };
  // The five bytes of "water" have places 0 to 4. "3-" runs to the end and "-2" counts back from
  // it, so both give 3 to 4. "5-9" begins past the last byte and is refused.
  expect(await Promise.all(['1-2', '3-', '-2', '5-9'].map(part))).toEqual([
    'bytes 1-2/5 at',
    'bytes 3-4/5 er',
    'bytes 3-4/5 er',
    416,
  ]);
  expect((await store.fetch(address, { method: 'DELETE' })).status).toBe(204);
  expect((await store.fetch(address)).status).toBe(404);
});

test('a signed address opens a picture for a week at most, and no other one', async () => {
  const { client, files } = await storage();
  const sign = async (expires: number, signedAt = new Date(), picture = 'owen') => {
    const url = `${files}/people/${picture}.svg?X-Amz-Expires=${expires}`;
    // Signatures write time without punctuation or milliseconds: 2030-01-02T03:04:05.678Z becomes
    // 20300102T030405Z.
    const datetime = signedAt.toISOString().replace(/[:-]|\.\d{3}/g, '');
    return (await client().sign(url, { aws: { signQuery: true, datetime } })).url;
  };
  const status = async (url: string) => (await fetch(url)).status;
  const week = 604_800;

  const picture = await fetch(await sign(week));
  expect([picture.status, picture.headers.get('content-type')]).toEqual([200, 'image/svg+xml']);
  expect(await status(await sign(week + 1))).toBe(400);
  // Signed 61 seconds ago for 60 seconds, so it has run out by one second.
  expect(await status(await sign(60, new Date(Date.now() - 61_000)))).toBe(403);
  // The path and the expiry are both part of what was signed, so changing either afterwards spoils
  // the signature.
  expect(await status((await sign(week)).replace('owen', 'hana'))).toBe(403);
  expect(await status((await sign(60)).replace('Expires=60', 'Expires=600'))).toBe(403);
  expect(await status(`${files}/people/owen.svg`)).toBe(403);
});

test('a wrong secret, another region, changed bytes and another company’s files are refused', async () => {
  const { client, files, endpoint } = await storage();
  const put = { method: 'PUT', body: 'x' };
  const refusal = async (answer: Promise<Response>) =>
    (await (await answer).text()).match(/<Code>(.*)<\/Code>/)?.[1];
  expect(await refusal(client({ secretAccessKey: 'guess' }).fetch(`${files}/a`, put))).toBe(
    'SignatureDoesNotMatch',
  );
  expect(await refusal(client({ region: 'ams3' }).fetch(`${files}/a`, put))).toBe(
    'AuthorizationHeaderMalformed',
  );
  // A well-formed hash that is not the one of "x": the signature fits the header, and the refusal
  // comes when the bytes are compared.
  const promised = { ...put, headers: { 'x-amz-content-sha256': '0'.repeat(64) } };
  expect(await refusal(client().fetch(`${files}/a`, promised))).toBe('XAmzContentSHA256Mismatch');
  expect(await refusal(client().fetch(`${endpoint}/godavari-files/people/owen.svg`))).toBe(
    'InvalidAccessKeyId',
  );
});
