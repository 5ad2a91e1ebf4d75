import { expect, it } from 'vitest';
import { noUpdates, reduceUpdates, type UpdateStep } from './updates';

const after = (...steps: [second: number, step: UpdateStep][]) =>
  steps.reduce((updates, [second, step]) => reduceUpdates(updates, step, second * 1000), noUpdates(0));

const texts = (updates: { log: string[] }) => updates.log.map((line) => line.replace(/^\[[^\]]+\] /, ''));
const downloading = (percent: number): UpdateStep => ({
  type: 'update-downloading',
  payload: { percent, transferred: percent, total: 100 },
});

it('returns from a check no sooner than ten seconds after the screen opened', () => {
  const upToDate: UpdateStep = { type: 'update-not-available', payload: {} };
  const early = after([3, upToDate]);
  expect(early.readyAt).toBe(10_000);
  expect(texts(early)).toEqual(['✅ App is up to date!', '⏳ Please wait 7s...']);
  expect(texts(after([12, upToDate]))).toEqual(['✅ App is up to date!']);
});

it('does not leave a download for a check that ended before it', () => {
  const updates = after([3, { type: 'update-error', payload: { message: 'timeout' } }], [5, downloading(1)]);
  expect(updates).toMatchObject({ stage: { name: 'downloading', percent: 1 }, readyAt: undefined });
});

it('says that a version could not be downloaded, and offers it again', () => {
  const payload = { currentVersion: '1.0.0', newVersion: '1.1.0' };
  const steps: [number, UpdateStep][] = [
    [1, { type: 'update-available', payload }],
    [2, { type: 'accepted' }],
  ];
  expect(after(...steps)).toMatchObject({ offered: false, stage: { name: 'downloading' } });
  expect(after(...steps, [3, { type: 'refused' }])).toMatchObject({
    offered: true,
    hasFailed: true,
    stage: { name: 'ready' },
  });
});

it('logs every tenth percent once and shows the last four lines', () => {
  const steps = [0, 5, 10, 10, 20, 30, 40].map((percent): [number, UpdateStep] => [1, downloading(percent)]);
  expect(texts(after(...steps))).toEqual([10, 20, 30, 40].map((percent) => `⬇️ Downloading: ${percent}%`));
});
