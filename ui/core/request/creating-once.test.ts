/*
 * Checks creatingOnce against functions that play the server. `write` sends through one sender
 * until a try succeeds and records each create and change, so a table row sets the way attempts
 * end against the actions expected; lookups are not recorded. The two single tests cover the start
 * with something already sent and a retry without changes.
 */
import { expect, test, vi } from 'vitest';
import { creatingOnce } from './creating-once';
import { NetworkError } from './network-error';
import { UnexpectedForm } from './request';
import { RequestTimeout } from './send';

/** Creates "Tea", then "Cake", then "Cake" again; `first` and `second` are how the first two attempts end. */
async function write(first: Error, hasArrived: boolean, second?: Error): Promise<string[]> {
  const done: string[] = [];
  const answers = [first, second];
  const attempt = (action: string) => {
    done.push(action);
    // Each create or change uses up one entry. Once the queue is empty, or `second` was left out,
    // attempts succeed.
    const error = answers.shift();
    return error ? Promise.reject(error) : Promise.resolve(action);
  };
  const send = creatingOnce<string, string>({
    create: (name) => attempt(`make ${name}`),
    find: async (name) => (hasArrived ? name : undefined),
    change: (made, name) => attempt(`${made} to ${name}`),
  });
  // The third name equals the second, so a lost change is repeated with the same fields.
  for (const name of ['Tea', 'Cake', 'Cake'])
    if ((await send(name).catch(() => 'failed')) !== 'failed') break;
  return done;
}

const lost = new NetworkError();

// With UnexpectedForm the lookup runs within the first try and makes it succeed, so no second
// action follows.
test.each<[string, Parameters<typeof write>, string[]]>([
  ['changed where only the answer was lost', [lost, true], ['make Tea', 'Tea to Cake']],
  ['changed where none came in time', [new RequestTimeout(), true], ['make Tea', 'Tea to Cake']],
  [
    'changed again where that answer was lost too',
    [lost, true, lost],
    ['make Tea', 'Tea to Cake', 'Tea to Cake'],
  ],
  ['nothing where the answer only lacked it', [new UnexpectedForm({}), true], ['make Tea']],
  ['made where it never arrived', [lost, false], ['make Tea', 'make Cake']],
  ['made where it was refused', [new Error('Not today'), true], ['make Tea', 'make Cake']],
])('what is tried again is %s', async (_, attempts, done) => {
  expect(await write(...attempts)).toEqual(done);
});

test('what a former page has sent is looked for before it is made', async () => {
  const create = vi.fn(async () => 'Cake');
  const find = async (name: string) => (name === 'Tea' ? name : undefined);
  const change = async (_: string, name: string) => name;
  // Looked up as 'Tea', then changed to the new text.
  expect(await creatingOnce({ create, find, change }, 'Tea')('Tea, hot')).toBe('Tea, hot');
  expect(create).not.toHaveBeenCalled();
  expect(await creatingOnce({ create, find, change }, 'Cake')('Cake')).toBe('Cake');
  expect(create).toHaveBeenCalledOnce();
});

test('what is tried again as it was is only looked for', async () => {
  const create = vi.fn().mockRejectedValue(lost);
  const change = vi.fn();
  const send = creatingOnce({ create, find: async () => 'Tea', change });
  await expect(send('Tea')).rejects.toBe(lost);
  // The fields equal those sent before, so what was found is returned without a change.
  expect(await send('Tea')).toBe('Tea');
  expect([create.mock.calls.length, change.mock.calls.length]).toEqual([1, 0]);
});
