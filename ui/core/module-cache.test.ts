import { expect, test, vi } from 'vitest';
import { fire } from './events';
import { ModuleCache } from './module-cache';
import { StaleAnswer } from './workspace';

function later<T>() {
  let answer!: (value: T) => void;
  const promise = new Promise<T>((resolve) => {
    answer = resolve;
  });
  return { promise, answer };
}

test('callers that come together share one question, and its answer is kept until it is too old', async () => {
  let now = 0;
  const cache = new ModuleCache<string, number>({ maxAge: 100, now: () => now });
  const ask = vi.fn(async () => 7);
  expect(await Promise.all([cache.load('a', ask), cache.load('a', ask)])).toEqual([7, 7]);
  now = 99;
  expect(cache.get('a')).toBe(7);
  now = 100;
  await cache.load('a', ask);
  expect(ask).toHaveBeenCalledTimes(2);
});

test('a workspace change empties the cache and drops the answers that were asked for before it', async () => {
  const cache = new ModuleCache<string, string>();
  cache.set('name', 'Tarnfield');
  const late = later<string>();
  const asked = cache.load('task', () => late.promise);
  fire('workspace:changed');
  late.answer('a task of Tarnfield');
  await expect(asked).rejects.toBeInstanceOf(StaleAnswer);
  expect(cache.get('name')).toBeUndefined();
  expect(cache.get('task')).toBeUndefined();
});

test('a key that was deleted while its answer was under way does not keep that answer', async () => {
  const cache = new ModuleCache<string, number>();
  const late = later<number>();
  const asked = cache.load('a', () => late.promise);
  cache.delete('a');
  late.answer(1);
  expect(await asked).toBe(1);
  expect(cache.get('a')).toBeUndefined();
});

test('an outdated value stays the last known one until a question asked since is answered', async () => {
  const cache = new ModuleCache<string, string>();
  cache.set('a', 'old');
  cache.outdate('a');
  const late = later<string>();
  const asked = cache.load('a', () => late.promise);
  cache.outdate('a');
  late.answer('in between');
  expect(await asked).toBe('in between');
  expect([cache.get('a'), cache.last('a')]).toEqual([undefined, 'old']);
  await cache.load('a', async () => 'new');
  expect([cache.get('a'), cache.last('a')]).toEqual(['new', 'new']);
});

test('a failed question is asked again', async () => {
  const cache = new ModuleCache<string, number>();
  await expect(cache.load('a', () => Promise.reject(new Error('down')))).rejects.toThrow('down');
  expect(await cache.load('a', async () => 2)).toBe(2);
});

test('a workspace change takes along what screens keep of the workspace in local storage', () => {
  localStorage.setItem('invoicing_page', '3');
  localStorage.setItem('authToken', '7|abc');
  fire('workspace:changed');
  expect({ ...localStorage }).toEqual({ authToken: '7|abc' });
  localStorage.clear();
});
