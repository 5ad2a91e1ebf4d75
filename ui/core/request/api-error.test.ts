/*
 * Checks how a failure of any shape becomes a text and a classification for the employee. The
 * tables fix the order in which the fields of a server's answer are tried, and which code, status
 * and message come out. Where an answer exists it decides, and the state of the network counts
 * only without one. The last test covers the suppression of repeated notices.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { networkManager } from '../network';
import { apiErrorText, classifyApiError, extractServerMessage, extractValidationErrors } from './api-error';
import { isDuplicateToast } from './error-reports';
import { NetworkError } from './network-error';

afterEach(() => void vi.restoreAllMocks());

/**
 * An error with the answer under `response` and the request under `config`, the shape that axios
 * gives its errors.
 */
const refusal = (status: number, data?: unknown) =>
  Object.assign(new Error('Refused'), { response: { status, data }, config: { url: '/x', method: 'post' } });

// An empty `message` is passed over, while an `error` object without a text ends the search. Under
// `errors` only a list counts for a field, and its first entry is taken.
it.each([
  [undefined, undefined],
  ['down', 'down'],
  [{ message: 'a', error: 'b' }, 'a'],
  [{ message: '', error: { message: 'b' } }, 'b'],
  // An error without a text hides the later fields.
  [{ error: { code: 7 }, msg: 'c' }, undefined],
  [{ msg: 'c', detail: 'd' }, 'c'],
  [{ detail: { at: 1 } }, '{"at":1}'],
  [{ errors: 'e' }, 'e'],
  [{ errors: { title: ['f', 'g'] } }, 'f'],
  [{ errors: { title: 'f' } }, undefined],
])('reads the server text of %j', (body, text) => {
  expect(extractServerMessage(body)).toBe(text);
});

it('gathers validation errors by field', () => {
  // Entries become text and a single text becomes a list. A field with neither, like `c`, is left
  // out, and if no field remains the result is undefined.
  expect(extractValidationErrors({ errors: { a: ['1', 2], b: 'three', c: 4 } })).toEqual({
    a: ['1', '2'],
    b: ['three'],
  });
  expect(extractValidationErrors({ errors: { c: 4 } })).toBeUndefined();
  expect(extractValidationErrors({ errors: ['a'] })).toBeUndefined();
});

describe('classifyApiError', () => {
  it.each([
    [refusal(422, { errors: { title: ['Too long'] } }), 'VALIDATION_ERROR', 422, 'Too long'],
    [refusal(400), 'BAD_REQUEST', 400, 'Bad Request - The server could not understand the request'],
    [refusal(418), 'UNKNOWN_ERROR', 418, 'An error occurred'],
    [refusal(599, { message: 'Down' }), 'SERVER_ERROR', 599, 'Down'],
    [
      new NetworkError(),
      'NETWORK_ERROR',
      0,
      'No internet connection. Please check your network and try again.',
    ],
    [new Error('timeout of 5 s'), 'TIMEOUT', 408, 'The request took too long. Please try again.'],
    [new Error('Broken'), 'UNKNOWN_ERROR', 0, 'Something went wrong. Please try again.'],
    [undefined, 'UNKNOWN_ERROR', 0, 'Something went wrong. Please try again.'],
  ])('%s', (failure, code, statusCode, userMessage) => {
    expect(classifyApiError(failure)).toMatchObject({ code, statusCode, userMessage });
  });

  it('blames the network for whatever has no answer while there is none', () => {
    vi.spyOn(networkManager, 'isOnline', 'get').mockReturnValue(false);
    expect(classifyApiError(new Error('Broken'))).toMatchObject({ code: 'NETWORK_ERROR', statusCode: 0 });
    // A server that answered was reached, so its 500 stands although the network is reported as
    // gone.
    expect(classifyApiError(refusal(500))).toMatchObject({ code: 'SERVER_ERROR', statusCode: 500 });
  });

  it('names the request', () => {
    expect(classifyApiError(refusal(404), new Date(0))).toMatchObject({
      endpoint: '/x',
      method: 'POST',
      timestamp: '1970-01-01T00:00:00.000Z',
    });
  });
});

it('shows the failure of any client in one line', () => {
  // The empty list of `title` is passed over for the first field that has a text.
  expect(apiErrorText(refusal(422, { errors: { title: [], end: ['Too early'] } }))).toBe('Too early');
  expect(apiErrorText(refusal(500))).toBe('Refused');
  expect(apiErrorText(undefined, 'Try again.')).toBe('Try again.');
});

it('counts the five seconds of a notice from its first showing', () => {
  const at = (ms: number) => isDuplicateToast('same', 1_000_000 + ms);
  // The calls run in this order and share one record. The repetitions at 4000 and 4999 do not
  // extend the time, or 5000 would still count as a duplicate.
  expect([at(0), at(4000), at(4999), at(5000)]).toEqual([false, true, true, false]);
});
