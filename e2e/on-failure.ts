/** Anyone who reads of a test that has failed sees what the employee saw at that moment. */
import { afterEach } from 'vitest';
import { running } from './launch';

afterEach(async ({ task }) => {
  if (task.result?.state !== 'fail') return;
  for (const run of running) console.log(await run.describe());
});
