import { fileURLToPath } from 'node:url';
import { launch } from '../e2e/launch';
import { startCompany } from '../standin/company';
import { median, type Row } from './row';

const ROUNDS = 7;

/** From the start of the process until somebody can type their e-mail address, against a page with nothing but the field. */
export async function startUp(): Promise<Row[]> {
  const company = await startCompany();
  const empty = fileURLToPath(new URL('empty-application', import.meta.url));

  async function time(page: string, application?: string): Promise<number> {
    const from = performance.now();
    const run = await launch({ application, api: company.url });
    await (await run.window(page)).getByLabel('Email Address').waitFor();
    const taken = performance.now() - from;
    await run.stop();
    return taken;
  }

  const ours: number[] = [];
  const floor: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    floor.push(await time('page.html', empty));
    ours.push(await time('#/login'));
  }
  await company.stop();
  return [
    {
      name: 'start to a usable sign-in form / an empty page',
      value: median(ours) / median(floor),
      limit: 1.5,
    },
  ];
}
