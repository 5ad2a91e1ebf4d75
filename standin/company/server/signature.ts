/** Checks requests to the object store as the real one does: signature version 4, in headers or in the address. */
import { createHash, createHmac, timingSafeEqual } from 'node:crypto';

const WEEK = 604_800;
/**
 * In milliseconds, as it is compared with clock readings, whereas `WEEK` is in seconds like
 * `expires`.
 */
const ALLOWED_SKEW = 15 * 60_000;

export interface Credentials {
  key: string;
  secret: string;
  region: string;
}

export class StoreError extends Error {
  constructor(
    readonly status: 400 | 403 | 404 | 405 | 416,
    readonly code: string,
  ) {
    super(code);
  }
}

/**
 * Returns raw bytes rather than hex, so that one digest can serve as the key of the next.
 */
const hmac = (key: string | Buffer, text: string) => createHmac('sha256', key).update(text).digest();
export const sha256 = (data: string | Uint8Array) => createHash('sha256').update(data).digest('hex');

/**
 * `encodeURIComponent` leaves these five signs alone, but the signature format wants them escaped:
 * `(` becomes `%28`.
 */
const encode = (text: string) =>
  encodeURIComponent(text).replace(/[!'()*]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`);

interface Claim {
  /** `<key id>/<day>/<region>/s3/aws4_request`. */
  credential: string;
  signedHeaders: string;
  signature: string;
  date: string;
  payload: string;
  /** Seconds that a signed address is valid for; a signature in headers has no such limit of its own. */
  expires?: number;
}

/**
 * A signature in the query takes precedence over the headers. Missing parts become empty texts,
 * and a missing `Expires` becomes 0, which `checkTime` refuses.
 */
function claimOf(url: URL, headers: Headers): Claim {
  const query = (name: string) => url.searchParams.get(`X-Amz-${name}`) ?? '';
  if (url.searchParams.has('X-Amz-Signature'))
    return {
      credential: query('Credential'),
      signedHeaders: query('SignedHeaders'),
      signature: query('Signature'),
      date: query('Date'),
      payload: 'UNSIGNED-PAYLOAD',
      expires: Number(query('Expires')),
    };
  const [, credential = '', signedHeaders = '', signature = ''] =
    /^AWS4-HMAC-SHA256 Credential=([^,]+), ?SignedHeaders=([^,]+), ?Signature=(\w+)$/.exec(
      headers.get('authorization') ?? '',
    ) ?? [];
  const payload = headers.get('x-amz-content-sha256') ?? '';
  return { credential, signedHeaders, signature, date: headers.get('x-amz-date') ?? '', payload };
}

function checkTime({ date, expires }: Claim, now: number): void {
  // Turns `20260312T080214Z` into `2026-03-12T08:02:14Z`, which `Date.parse` understands.
  const signed = Date.parse(date.replace(/^(\d{4})(\d\d)(\d\d)T(\d\d)(\d\d)(\d\d)Z$/, '$1-$2-$3T$4:$5:$6Z'));
  if (Number.isNaN(signed)) throw new StoreError(403, 'AccessDenied');
  if (expires === undefined) {
    if (Math.abs(now - signed) > ALLOWED_SKEW) throw new StoreError(403, 'RequestTimeTooSkewed');
    return;
  }
  // Written as a negation so that NaN, from an `Expires` that is no number, is refused too.
  if (!(expires > 0 && expires <= WEEK)) throw new StoreError(400, 'AuthorizationQueryParametersError');
  // With `expires` at 60, an address works until one minute after its signing time, and at the
  // earliest 15 minutes before it.
  if (now > signed + expires * 1000 || signed > now + ALLOWED_SKEW) throw new StoreError(403, 'AccessDenied');
}

function canonicalRequest(method: string, url: URL, headers: Headers, claim: Claim): string {
  // Decoding first gives each segment one spelling, whether or not the client had escaped it; the
  // slashes between segments stay.
  const path = url.pathname.split('/').map((segment) => encode(decodeURIComponent(segment)));
  // The signature cannot cover itself, so it is left out. Sorting makes the order of the
  // parameters irrelevant.
  const query = [...url.searchParams]
    .filter(([name]) => name !== 'X-Amz-Signature')
    .map(([name, value]) => `${encode(name)}=${encode(value)}`)
    .sort();
  const signed = claim.signedHeaders
    .split(';')
    .map((name) => `${name}:${(headers.get(name) ?? '').trim().replace(/ +/g, ' ')}\n`);
  // Each header line brings its own line break, so this join leaves the empty line that the format
  // has after the headers.
  return [method, path.join('/'), query.join('&'), signed.join(''), claim.signedHeaders, claim.payload].join(
    '\n',
  );
}

/** Throws unless the holder of these credentials signed this request. */
export function verifySignature(request: Request, { key, secret, region }: Credentials, now: number): void {
  const url = new URL(request.url);
  const claim = claimOf(url, request.headers);
  const [id, day = '', claimedRegion, service, end] = claim.credential.split('/');
  // The host must be among the signed headers, which ties the signature to the host it was made
  // for.
  if (!claim.signature || !claim.signedHeaders.split(';').includes('host'))
    throw new StoreError(403, 'AccessDenied');
  if (id !== key) throw new StoreError(403, 'InvalidAccessKeyId');
  if (claimedRegion !== region || service !== 's3' || end !== 'aws4_request' || !claim.date.startsWith(day))
    throw new StoreError(400, 'AuthorizationHeaderMalformed');
  checkTime(claim, now);

  const scope = `${day}/${region}/s3/aws4_request`;
  const canonical = canonicalRequest(request.method, url, request.headers, claim);
  // Chains the digests: the secret signs the day, that result the region, then `s3`, then
  // `aws4_request`.
  const signingKey = [region, 's3', 'aws4_request'].reduce(hmac, hmac(`AWS4${secret}`, day));
  const expected = hmac(signingKey, ['AWS4-HMAC-SHA256', claim.date, scope, sha256(canonical)].join('\n'));
  // Decoding stops at the first sign that is not hex, so a malformed signature comes out short and
  // the length check refuses it before `timingSafeEqual` could throw.
  const given = Buffer.from(claim.signature, 'hex');
  if (given.length !== expected.length || !timingSafeEqual(given, expected))
    throw new StoreError(403, 'SignatureDoesNotMatch');
}
