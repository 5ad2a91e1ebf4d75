import { expect, it } from 'vitest';
import { root } from './build';
import { installedDependencies, licences } from './licences';

it('has the licences of libraries, fonts and drawings as their packages state them', () => {
  const shipped = installedDependencies(root);
  expect(shipped).toEqual(expect.arrayContaining(['sharp', 'node-sqlite3-wasm']));
  expect(shipped).not.toContain('vite');
  const text = licences(root, [
    'react',
    'react-dom',
    '@twemoji/svg',
    '@fontsource-variable/inter',
    ...shipped,
  ]);
  for (const part of ['Twemoji, © Twitter', 'SIL OPEN FONT LICENSE', 'Apache License', 'LGPLv3'])
    expect(text).toContain(part);
  // They share a text, which stands there once.
  expect(text).toMatch(/^react [\d.]+ \(MIT\)\nreact-dom [\d.]+ \(MIT\)\n\nMIT License/m);
});
