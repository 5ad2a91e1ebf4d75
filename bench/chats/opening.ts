import { openBrowser, startCompanyWithInterface } from '../../e2e/browser';
import { sendSignIn } from '../../e2e/sign-in';
import { controlsOf } from '../../standin/company/client';
import type { Row } from '../row';

const OWEN = 'owen.treharne@tarnfield.com';
const CHANNELS = 190;

/** What the open chat waits for, in a company with some two hundred of them. */
export async function opening(): Promise<Row[]> {
  const company = await startCompanyWithInterface();
  const { as, requests } = controlsOf(company.url);
  for (let number = 1; number <= CHANNELS; number++)
    await as(OWEN, 'POST', '/chat/create-group', { name: `site-${number}`, newMemberIds: [101] });

  const { page, close } = await openBrowser();
  await page.goto(`${company.url}/login`);
  await sendSignIn(page);
  await page.getByRole('link', { name: 'Chat' }).click();
  const entry = (name: string) => page.getByLabel('Conversations').getByRole('button', { name, exact: true });
  const show = async (name: string) => {
    await entry(name).click();
    await page.getByRole('heading', { name }).waitFor();
    await page.getByRole('article').first().waitFor();
  };
  await show('general');

  // Taken just before the reload, so that the authorisations of the first load are left out.
  const begun = new Date();
  await page.reload();
  await page.getByRole('article').first().waitFor();
  const authorised = async () =>
    (await requests('/broadcasting/auth', begun)).map(
      ({ body }) => (body as { channel_name: string }).channel_name,
    );
  // Waits until at least 190 channels are through, since the share below needs the full list.
  while ((await authorised()).length < CHANNELS) await page.waitForTimeout(250);
  const channels = await authorised();

  // Moves away from general, so that opening it again is a real change.
  await show('lunch');
  // Counts message requests from the press until the first article shows.
  const asked = async (name: string) => {
    const from = new Date();
    await show(name);
    return (await requests('/chat/group/messages/*', from)).length;
  };
  // The order matters: general was shown before, while depot-move is opened here for the first
  // time.
  const [known, unknown] = [await asked('general'), await asked('depot-move')];
  await close();
  await company.stop();
  return [
    {
      name: 'channels authorised before the open chat / all channels',
      value: channels.indexOf('private-group_504') / channels.length,
      limit: 0.1,
    },
    { name: 'requests for a chat seen before / for another one', value: known / unknown, limit: 0 },
  ];
}
