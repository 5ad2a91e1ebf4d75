import type { StorageSettings } from '../../../bridge';
import { desktop } from '../desktop';

const SPACES_DOMAIN = 'digitaloceanspaces.com';
const AWS_DOMAIN = 'amazonaws.com';

/** Seconds that a signed address opens its object: the longest that the store allows. */
export const SIGNED_FOR = 604_800;

/** Settings as the profile has them; its stored copy lacks the credentials. */
export type GivenSettings = Partial<StorageSettings>;

type Bucket = Pick<StorageSettings, 'key' | 'secret' | 'bucket' | 'region'> & GivenSettings;

/** People type these fields by hand, or paste them with their quotes. */
export function trimSettings<Given extends GivenSettings>(given: Given): Given {
  const settings = { ...given };
  for (const field of ['key', 'secret', 'bucket', 'region', 'endpoint'] as const)
    if (given[field]) settings[field] = given[field].replace(/^['"\s]+|['"\s]+$/g, '');
  return settings;
}

/** Where the settings name no region, their endpoint may. */
export function resolveStorageRegion({ region, endpoint = '' }: GivenSettings): string | undefined {
  const label = new RegExp(`(?:^|[./])([a-z]{3}\\d)\\.${SPACES_DOMAIN}`, 'i').exec(endpoint)?.[1];
  return region || label?.toLowerCase();
}

/** The address before the keys. A store on this machine has its buckets in the path, and no encryption. */
function bucketAddress({ bucket, region, endpoint = '' }: Bucket, isOnAws: boolean): string {
  const [local] = /^http:\/\/(127\.0\.0\.1|localhost)(:\d+)?/.exec(endpoint) ?? [];
  if (local) return `${local}/${bucket}/`;
  return `https://${bucket}.${isOnAws ? `s3.${region}.${AWS_DOMAIN}` : `${region}.${SPACES_DOMAIN}`}/`;
}

const encodeKey = (key: string): string => key.split('/').map(encodeURIComponent).join('/');

/** The key in what follows an object's address: without the query, and without escapes where it has them. */
export function decodeKey(path: string): string {
  const [key = ''] = path.split('?');
  try {
    return decodeURIComponent(key);
  } catch {
    return key;
  }
}

/** The store takes nothing that was signed by a clock more than minutes off, and a machine's may be hours wrong. */
async function signingTime(machineTime = Date.now()): Promise<string> {
  const answer = await desktop()?.app.getCompanyTime();
  const now = answer?.success ? answer.now : machineTime;
  return new Date(now).toISOString().replace(/[:-]|\.\d{3}/g, '');
}

export type ObjectStore = ReturnType<typeof openStore>;

/** One company's bucket. The credentials stay in memory, and the signing is loaded with the first request. */
export function openStore(settings: Bucket, { isOnAws = false } = {}) {
  const { key: accessKeyId, secret: secretAccessKey, bucket, region } = settings;
  const base = bucketAddress(settings, isOnAws);
  const cache = new Map<string, ArrayBuffer>();

  async function client() {
    const { AwsClient } = await import('aws4fetch');
    return new AwsClient({ accessKeyId, secretAccessKey, region, service: 's3', retries: 0, cache });
  }

  /** Fails unless the store has done what was asked. */
  async function send(key: string, request: RequestInit): Promise<void> {
    const aws = { datetime: await signingTime() };
    const response = await (await client()).fetch(base + encodeKey(key), { ...request, aws });
    // A copy that fails after its answer began has the status of a success.
    const refusal = /<Error>.*?<Code>(.*?)</s.exec(await response.text())?.[1];
    if (!response.ok || refusal)
      throw new Error(`The file storage refused the request: ${refusal ?? response.status}`);
  }

  return {
    base,

    /** Names the object; to read it takes a signed address. */
    addressOf: (key: string): string => base + encodeKey(key),

    put: (key: string, file: Blob, type: string, signal: AbortSignal) =>
      send(key, { method: 'PUT', body: file, headers: { 'content-type': type }, signal }),

    delete: (key: string) => send(key, { method: 'DELETE' }),

    /** The store changes a content type only by copying the object onto itself. */
    retype: (key: string, type: string) =>
      send(key, {
        method: 'PUT',
        headers: {
          'content-type': type,
          'x-amz-copy-source': `${bucket}/${encodeKey(key)}`,
          'x-amz-metadata-directive': 'REPLACE',
        },
      }),

    /** An address under which anyone can read the object for a week from `now`. */
    async sign(key: string, now: number): Promise<string> {
      const datetime = await signingTime(now);
      const address = `${base}${encodeKey(key)}?X-Amz-Expires=${SIGNED_FOR}`;
      return (await (await client()).sign(address, { aws: { signQuery: true, datetime } })).url;
    },

    /** Whether these credentials signed the address. */
    hasSigned: (address: string): boolean =>
      address.startsWith(base) && address.includes(`X-Amz-Credential=${accessKeyId}%2F`),
  };
}

/** The key in an address of this store, or in any of the hosted one; nothing in other texts. */
export function keyInAddress(text: string, store?: ObjectStore): string | undefined {
  const host = [store?.base, `${SPACES_DOMAIN}/`].find((part) => part && text.includes(part));
  return host && decodeKey(text.slice(text.indexOf(host) + host.length));
}
