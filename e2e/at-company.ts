import { startCompany } from '../standin/company';
import { controlsOf } from '../standin/company/client';
import { launch } from './launch';

/** Starts the application beside a demo company of its own, which ends with it. */
export async function launchAtCompany() {
  const company = await startCompany();
  const app = await launch({ api: company.url });
  const { stop } = app;
  return Object.assign(app, {
    controls: controlsOf(company.url),
    async stop(): Promise<void> {
      await stop();
      await company.stop();
    },
  });
}

export type ApplicationAtCompany = Awaited<ReturnType<typeof launchAtCompany>>;
