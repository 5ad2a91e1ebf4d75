/** Anyone who reads of a test that has failed sees what the employee saw at that moment, and how to repeat it. */
import { afterEach } from 'vitest';
import { running } from './launch';

afterEach(async ({ task }) => {
  if (task.result?.state !== 'fail') return;
  const { RIVIVE_DIALECT } = process.env;
  if (RIVIVE_DIALECT) console.log(`RIVIVE_DIALECT='${RIVIVE_DIALECT}' has the company speak as it did here.`);
  for (const run of running) console.log(await run.describe());
});
