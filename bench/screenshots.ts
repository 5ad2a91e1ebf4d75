import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import type { UtilityProcess } from 'electron';
import { Monitor } from 'node-screenshots';
import sharp from 'sharp';
import { Camera } from '../desktop/services/tracking/camera/Camera';
import { systemClock } from '../desktop/utils/clock';
import { canStartDisplay, startDisplay } from '../e2e/display';
import { utilityProcess } from '../standin/electron/utility-process';
import type { Row } from './row';

const ROUNDS = 50;
const PICTURES = 200;

setFlagsFromString('--expose-gc');
const collectGarbage = runInNewContext('gc');

function memoryInUse(): number {
  collectGarbage();
  const { heapUsed, external } = process.memoryUsage();
  return heapUsed + external;
}

/** From the order until a joined picture of two displays is on disk, against the bare libraries. */
export async function screenshots(): Promise<Row[]> {
  if (!canStartDisplay()) return [];
  const display = await startDisplay('1920x1080+0+0', '1920x1080+1920+0');
  process.env.DISPLAY = display.name;
  const folder = mkdtempSync(join(tmpdir(), 'rivive-bench-'));
  const worker = utilityProcess.fork('dist/desktop/camera-worker.js');

  const camera = new Camera(systemClock, () => worker as unknown as UtilityProcess);
  const take = () => camera.take({ kind: 'joined', folder, quality: 50 }, new AbortController().signal);
  await take();
  const memoryBefore = memoryInUse();
  for (let count = 0; count < PICTURES; count++) await take();
  const memoryAfter = memoryInUse();

  const [{ filepath = '' } = {}] = (await take()).files;
  const { data, info } = await sharp(filepath).raw().toBuffer({ resolveWithObject: true });
  async function takeBarely(): Promise<void> {
    for (const monitor of Monitor.all()) monitor.captureImageSync().toRawSync(true);
    await sharp(data, { raw: info }).jpeg({ quality: 50, mozjpeg: true }).toBuffer();
  }

  async function time(work: () => Promise<unknown>): Promise<number> {
    const from = performance.now();
    await work();
    return performance.now() - from;
  }
  const ours: number[] = [];
  const floor: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    ours.push(await time(take));
    floor.push(await time(takeBarely));
  }

  worker.kill();
  await display.stop();
  rmSync(folder, { recursive: true });
  return [
    {
      name: 'joined picture of two displays / capture and encoding alone',
      // Whatever else this machine does disturbs the quickest least.
      value: Math.min(...ours) / Math.min(...floor),
      limit: 1.3,
    },
    {
      name: `memory of the desktop process after ${PICTURES} pictures / before`,
      value: memoryAfter / memoryBefore,
      limit: 1.1,
    },
  ];
}
