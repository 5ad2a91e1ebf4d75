/*
 * Plays several browser tabs in one process by importing the speaker module afresh for each, so
 * that each copy has its own state while all share one fake lock. Tabs queue for the lock or steal
 * it, and isSpeaker of each copy shows who would tell the employee.
 */
import { expect, onTestFinished, test, vi } from 'vitest';

interface Request {
  begin(): void;
  fail(reason: Error): void;
}

/** One lock, as a browser keeps it for its tabs. It may tell a tab late that the lock was taken from it. */
function makeLocks(tellLoser = (tell: () => void) => tell()) {
  let holder: Request | undefined;
  const waiting: Request[] = [];
  const request = (_name: string, { steal }: LockOptions, begin: () => void) =>
    new Promise<never>((_, fail) => {
      const asked = { begin, fail };
      if (holder && !steal) return void waiting.push(asked);
      const loser = holder;
      // The loser's promise rejects, which is how its tab learns to give way.
      tellLoser(() => loser?.fail(new Error('Stolen')));
      holder = asked;
      queueMicrotask(begin);
    });
  const closeHolder = () => {
    holder = waiting.shift();
    holder?.begin();
  };
  return { request, closeHolder, waiting };
}

test('of several tabs the one that was looked at last tells of what happens, and another once it is closed', async () => {
  const locks = makeLocks();
  vi.stubGlobal('navigator', { locks });
  const looks: (() => void)[] = [];
  // Keeps the handlers instead of attaching them: the tabs share one window, where a real focus
  // event would reach them all.
  vi.spyOn(window, 'addEventListener').mockImplementation((_, look) => void looks.push(look as () => void));
  vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  const openTab = async () => {
    vi.resetModules();
    return (await import('./speaker')).isSpeaker;
  };
  const tabs = [await openTab(), await openTab(), await openTab()];
  const speaking = () => tabs.flatMap((isSpeaker, tab) => (isSpeaker() ? [tab] : []));
  await vi.waitFor(() => expect(speaking()).toEqual([0]));
  for (const tab of [1, 2, 0, 1, 2]) {
    looks[tab]?.();
    await vi.waitFor(() => expect(speaking()).toEqual([tab]));
  }
  // Each tab keeps one request in the queue, however often it has stolen the lock.
  expect(locks.waiting).toHaveLength(3);
  locks.closeHolder();
  // The copy of closed tab 2 still says true here, so only the presence of tab 1 is checked.
  expect(speaking()).toContain(1);
});

test('a tab that opens in front goes on telling, though it takes the lock from its own first request', async () => {
  // The loss is told late, when held already names the stealing request, so the tab ignores it.
  vi.stubGlobal('navigator', { locks: makeLocks((tell) => void setTimeout(tell)) });
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  vi.resetModules();
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { isSpeaker } = await import('./speaker');
  await vi.runAllTimersAsync();
  expect(isSpeaker()).toBe(true);
});
