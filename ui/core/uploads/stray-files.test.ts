/*
 * Drops are dispatched as cancelable events, for which `dispatchEvent` returns false once a
 * listener has prevented the default: that is how the page is kept.
 */
import { expect, test } from 'vitest';
import { ignoreStrayFiles } from './stray-files';

test('a file that nothing takes leaves the page as it is, and a text goes where it is dropped', () => {
  ignoreStrayFiles();
  const isKept = (type: string) => {
    const event = new Event('drop', { bubbles: true, cancelable: true });
    return !document.body.dispatchEvent(Object.assign(event, { dataTransfer: { types: [type] } }));
  };
  expect([isKept('Files'), isKept('text/plain')]).toEqual([true, false]);
});
