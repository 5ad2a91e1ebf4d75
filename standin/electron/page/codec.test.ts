/*
 * Sends values through `pack` and `unpack` and compares what comes out with what went in, so the
 * text format itself stays free to change.
 */
import { expect, test } from 'vitest';
import { makeCodec } from './codec';

const { pack, unpack } = makeCodec({
  encode: (bytes) => Buffer.from(bytes).toString('base64'),
  decode: (text) => new Uint8Array(Buffer.from(text, 'base64')),
});

// The row with `subarray(1, 3)` must arrive as 2 and 3 alone, without the rest of its four-byte
// buffer.
test.each([
  ['what JSON holds', { list: [1, 'two', null, true], nested: { empty: {} } }],
  ['what JSON drops', { nothing: undefined, numbers: [Number.NaN, Number.POSITIVE_INFINITY] }],
  ['a moment', new Date(1_700_000_000_000)],
  ['bytes', new Uint8Array([0, 128, 255])],
  ['part of a buffer', new Uint8Array([1, 2, 3, 4]).subarray(1, 3)],
  ['numbers in a buffer', new Float64Array([0.5, -1])],
  ['a bare buffer', new Uint8Array([7]).buffer],
  ['collections', new Map<string, unknown>([['days', new Set([new Date(0)])]])],
  ['a field that looks like a mark', { $: 'date', value: 0, when: new Date(0) }],
])('%s arrives as it was', (_what, value) => {
  expect(unpack(pack(value))).toEqual(value);
});

// The function sits in a field, so the error has to come up from a nested `encode`.
test('what cannot be copied is refused', () => {
  expect(() => pack({ callback: () => {} })).toThrow('An object could not be cloned.');
});
