/*
 * Checks how class names are merged, first by examples and then against the sources of the
 * interface. The examples pin down which of two classes survives. The second test reads the
 * components as plain text, picks out the words that are classes, and compares cn with a
 * separately configured merger on pairs of them.
 */
import { extendTailwindMerge } from 'tailwind-merge';
import { expect, it } from 'vitest';
import { cn } from './cn';

it.each([
  ['px-2 py-1', 'p-4', 'p-4'],
  ['p-4', 'px-2', 'p-4 px-2'],
  ['p-4', 'px-2 py-1', 'px-2 py-1'],
  ['text-sm leading-4 text-quiet', 'text-lg text-ink', 'text-lg text-ink'],
  [
    'absolute border-edge hover:border-edge',
    'relative hover:border-brand!',
    'border-edge hover:border-edge relative hover:border-brand!',
  ],
  [
    'in-[body:has([data-call-bar])]:top-18!',
    'in-[body:has([data-call-bar])]:top-18!',
    'in-[body:has([data-call-bar])]:top-18!',
  ],
  [
    '[transform:translateX(calc(100%+2.5rem))]',
    '[transform:translateY(20px)]',
    '[transform:translateY(20px)]',
  ],
  ['task-row', ['status-sign', 0, undefined, false], 'task-row status-sign'],
])('puts into %j what a caller wants: %j', (own, callers, both) => {
  expect(cn(own, callers)).toBe(both);
});

const peer = extendTailwindMerge({
  extend: {
    theme: {
      spacing: ['rail', 'bar', 'head', 'list', 'panel', 'panel-wide'],
      animate: ['ring', 'skeleton', 'typing', 'dot', 'rise', 'sweep', 'breathe'],
    },
    classGroups: {
      z: [
        { z: ['sticky', 'panel', 'frame', 'drawer', 'dialog', 'menu', 'call', 'toast', 'tooltip', 'banner'] },
      ],
      overflow: ['scroll-y', 'scroll-bare'],
      duration: [{ duration: ['base', 'slow'] }],
    },
  },
});

it('knows what each class of the interface sets, and takes none for another', () => {
  const sources = import.meta.glob<string>('../../**/*.tsx', {
    query: '?raw',
    import: 'default',
    eager: true,
  });
  const words = Object.values(sources).flatMap((source) => source.split(/[\s'"`]+/));
  // A word that the merger knows conflicts with itself, so giving it twice leaves one; an unknown
  // word comes back doubled and drops out.
  const classes = [...new Set(words)].filter((word) => peer(word, word) === word).sort();
  // Guards the last check, which would pass on an empty list if the glob found no sources.
  expect(classes.length).toBeGreaterThan(1000);
  // Sorting puts classes with a common prefix side by side, so each meets itself and up to 29
  // followers: 1000 classes make 29,565 pairs instead of 500,500.
  const pairs = classes.flatMap((one, at) => classes.slice(at, at + 30).map((other) => [one, other]));
  expect(pairs.filter((pair) => cn(pair) !== peer(pair))).toEqual([]);
});
