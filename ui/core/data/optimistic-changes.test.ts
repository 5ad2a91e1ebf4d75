/*
 * Checks how `optimisticChanges` applies, orders and limits changes that are made together. `open`
 * plays the owner: accepted changes go into `known`, `shown` is computed anew from it with
 * whatever is pending on top, and `done` counts the applications.
 */
import { expect, test } from 'vitest';
import { optimisticChanges } from './optimistic-changes';

type State = readonly string[];

/** A server's state with own changes over it, and how often one was done. */
function open() {
  let known: State = [];
  let shown: State = [];
  let done = 0;
  // May name `own` before it exists, because nothing calls it until a change is made.
  const show = () => {
    shown = own.over(known);
  };
  const own = optimisticChanges<State>({
    accept(change) {
      known = change(known);
      show();
    },
    show,
  });
  const add =
    (word: string) =>
    (state: State): State => {
      done++;
      return [...state, word];
    };
  return { own, add, shown: () => shown, done: () => done };
}

test('a thousand changes that are made together are done a few times each, not a thousand times', async () => {
  const { own, add, shown, done } = open();
  const list = Array.from({ length: 1000 }, (_, id) => ({
    about: [id],
    apply: add(`${id}`),
    send: async () => {
      if (id === 7) throw new Error('refused');
    },
  }));
  const answers = own.changeTogether(list);
  // True without awaiting: `changeTogether` shows the state before its first await.
  expect(shown()).toHaveLength(1000);
  expect((await answers).indexOf(false)).toBe(7);
  expect(shown()).toHaveLength(999);
  // 1000 to show them at first and 999 to accept them, 1999 in all; the state shown after that has
  // nothing pending to apply.
  expect(done()).toBeLessThan(3000);
});

test('changes of the same record are sent one after the other, also when they are made together', async () => {
  const { own, add } = open();
  const sent: string[] = [];
  const change = (about: number, word: string) => ({
    about: [about],
    apply: add(word),
    send: async () => void sent.push(word),
  });
  await own.changeTogether([change(1, 'first'), change(1, 'second'), change(2, 'other')]);
  // `second` waits for the answer to `first`, as both are about 1; `other` overtakes it.
  expect(sent).toEqual(['first', 'other', 'second']);
});

test('changes that are made together leave a connection to whatever else is asked meanwhile', async () => {
  const { own, add } = open();
  let underWay = 0;
  let most = 0;
  const list = Array.from({ length: 50 }, (_, id) => ({
    about: [id],
    apply: add(`${id}`),
    async send() {
      most = Math.max(most, ++underWay);
      await Promise.resolve();
      underWay--;
      if (id % 2) throw new Error('refused');
    },
  }));
  expect((await own.changeTogether(list)).filter(Boolean)).toHaveLength(25);
  // Fails as well if they were sent one by one.
  expect(most).toBe(5);
});
