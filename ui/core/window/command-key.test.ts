import { expect, test, vi } from 'vitest';

test.each([
  ['Macintosh', '@', true],
  ['Macintosh', '€', true],
  ['Macintosh', 'ł', true],
  // The key writes nothing that somebody begins a message with, as on an American keyboard and a French one.
  ['Macintosh', '™', false],
  ['Macintosh', 'ë', false],
  ['Windows', '@', false],
])('on %s Alt with a key that writes "%s" is writing: %s', async (system, key, isWritten) => {
  vi.resetModules();
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(system);
  const { isSign } = await import('./command-key');
  expect([isSign({ key, altKey: true }), isSign({ key, altKey: false })]).toEqual([isWritten, false]);
});
