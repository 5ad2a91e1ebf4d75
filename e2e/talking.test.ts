/** Colleagues call each other from the chat, and hear each other. */
import type { Page } from 'playwright-core';
import { afterAll, afterEach, expect, test } from 'vitest';
import { startCompany } from '../standin/company';
import { controlsOf } from '../standin/company/client';
import { type Application, launch } from './launch';
import { hasFocus } from './screens';
import { INES, signIn } from './sign-in';

const OWEN = 'owen.treharne@tarnfield.com';
const HANA = 'hana.sakamoto@tarnfield.com';

/** A microphone that beeps, and for which nobody is asked. */
const switches = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];

/**
 * Started while the file loads, and shared by its tests; each test launches applications of its
 * own against it.
 */
const company = await startCompany();
const controls = controlsOf(company.url);
/**
 * The applications of the running test. `splice(0)` hands them over and empties the list in one
 * step, so none is stopped a second time after the next test.
 */
const apps: Application[] = [];
afterEach(() => Promise.all(apps.splice(0).map((app) => app.stop())));
afterAll(() => company.stop());

/**
 * Answers only when the employee can be called and the page keeps a list of its connections. The
 * replaced `RTCPeerConnection` adds each new one to `connections` as it is constructed, so this
 * has to happen before the first call: an earlier connection would be missing from the list.
 */
async function open(email: string): Promise<{ app: Application; page: Page }> {
  const app = await launch({ api: company.url, switches });
  // Noted before signing in, so that an application whose sign-in fails is stopped as well.
  apps.push(app);
  const page = await signIn(app, email);
  // The id names the channel that is polled next. Without a stored employee it is undefined, and
  // the poll runs out instead of passing.
  const employee = await page.evaluate(() => JSON.parse(localStorage.getItem('employee') ?? '{}').id);
  // A call is told of once, and no request finds out who is calling: only somebody who listens then can be called.
  await expect.poll(() => controls.isHeard(`private-user_${employee}`)).toBe(true);
  // To listen in, and to cut them.
  await page.evaluate(`connections = [];
    RTCPeerConnection = class extends RTCPeerConnection { count = connections.push(this); };`);
  return { app, page };
}

/** How many others sound in a page within the next moment. */
const voices = (page: Page) =>
  page.evaluate(`(async () => {
    const [ear, samples] = [new AudioContext(), new Float32Array(32768)];
    const analysers = connections.filter((one) => one.connectionState === 'connected').map((one) => {
      const sound = new MediaStream([one.getReceivers()[0].track]);
      return ear.createMediaStreamSource(sound).connect(new AnalyserNode(ear, { fftSize: 32768 }));
    });
    await new Promise((passed) => setTimeout(passed, 700));
    return analysers.filter((one) => (one.getFloatTimeDomainData(samples), Math.max(...samples) > 0.01)).length;
  })()`);

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * Listens in all given pages at once and compares the whole list, again and again for up to 20
 * seconds. `voices` takes the first track of each connected connection, lets 700 ms pass, and
 * counts it if a sample exceeds 0.01. With two pages, [1, 0] says that the first hears one voice
 * and the second hears none.
 */
const heardBy = (...pages: Page[]) => expect.poll(() => Promise.all(pages.map(voices)), { timeout: 20_000 });

async function openChat(page: Page, name: string): Promise<void> {
  await page.getByRole('link', { name: 'Chat' }).click();
  await page.getByLabel('Conversations').getByRole('button', { name }).click();
}

test('a call rings in its own window, survives a cut without unmuting, and ends with the application', async () => {
  // The two are opened one after the other, since the second `await` begins when the first is
  // done.
  const [ines, owen] = [await open(INES), await open(OWEN)];
  await openChat(ines.page, 'Owen Treharne');
  await button(ines.page, 'Call Owen Treharne').click();

  const ring = await owen.app.window('#/call-ring');
  await ring.getByRole('heading', { name: 'Ines Halvorsen' }).waitFor();
  // The window may be gone before the click is over.
  await button(ring, 'Accept call')
    .click()
    .catch(() => {});
  // An error of the click is swallowed above, so this wait and the running time below are what
  // show that the call was accepted.
  await owen.app.windowGone('#/call-ring');
  const both = [ines.page, owen.page];
  for (const page of both) await page.getByText(/^00:\d\d$/).waitFor();
  await heardBy(...both).toEqual([1, 1]);

  await button(ines.page, 'Mic').click();
  // The order is that of `both`: Ines still hears Owen, and Owen no longer hears her.
  await heardBy(...both).toEqual([1, 0]);
  // Two things break together: the realtime connection at the company, and the connections for
  // sound in Ines's page.
  await Promise.all([
    controls.cutRealtime(),
    ines.page.evaluate('for (const one of connections) one.close()'),
  ]);
  // Closed connections are no longer counted, so the 1 of Ines must come through a new one. The 0
  // of Owen shows that she is still muted on it.
  await heardBy(...both).toEqual([1, 0]);
  await ines.page.getByText('You · Muted').waitFor();
  await button(ines.page, 'Minimize').click();
  await button(ines.page, 'Unmute microphone').click();
  await heardBy(...both).toEqual([1, 1]);

  // Whoever has called a colleague beside a message is back in it.
  const field = ines.page.getByRole('textbox', { name: 'Message' });
  await expect.poll(() => hasFocus(field)).toBe(true);
  // Typed at the keyboard, so it lands wherever the focus is. The word is cut in two on purpose:
  // the rest follows after the call has ended, and 'Numb' and 'er 7' must meet in the same field.
  await ines.page.keyboard.type('Numb');

  // Nobody can use the menu of Electron.
  await (owen.app.shell?.clickMenuItem('quit') ?? button(owen.page, 'Leave').click());
  await ines.page.getByText('Call ended').waitFor();
  // Its end covers the text for a moment, and takes none of it.
  await ines.page.keyboard.type('er 7');
  await expect.poll(() => field.innerText(), { timeout: 10_000 }).toBe('Number 7');
  // The request comes from Owen, so his application reported the end itself, even while quitting.
  const [ended] = await controls.requests('/calls/*/end');
  expect(ended).toMatchObject({ from: OWEN, status: 200 });
  // Takes the address of the call out of that of its end: '/calls/12/end' becomes '/calls/12'.
  const call = ended?.path.match(/\/calls\/\d+/)?.[0] ?? '';
  expect(await controls.as(INES, 'GET', call)).toMatchObject({ data: { call: { status: 'completed' } } });
});

test('two who call each other at the same moment talk to each other', async () => {
  const [ines, owen] = [await open(INES), await open(OWEN)];
  await openChat(ines.page, 'Owen Treharne');
  await openChat(owen.page, 'Ines Halvorsen');
  // Neither knows of the other's call yet.
  await controls.fault({ method: 'POST', path: '/calls', delayMs: 3000, times: 2 });
  // The delay set above covers one request of each side and holds it for 3 seconds, so both are
  // calling before either can be told of the other.
  await Promise.all([
    button(ines.page, 'Call Owen Treharne').click(),
    button(owen.page, 'Call Ines Halvorsen').click(),
  ]);
  // One voice on each side: the two calls have come together in a single conversation.
  await heardBy(ines.page, owen.page).toEqual([1, 1]);
  await button(ines.page, 'Leave').click();
  await owen.page.getByText('Call ended').waitFor();
});

test('a channel is called: everybody hears all others, and who leaves leaves the others in the call', async () => {
  const [ines, owen, hana] = [await open(INES), await open(OWEN), await open(HANA)];
  await openChat(ines.page, 'gauge-firmware');
  await button(ines.page, 'Start group call in gauge-firmware').click();
  await button(owen.page, 'Accept call').click();
  await button(hana.page, 'Accept call').click();
  // With three in the call each hears the two others. After Owen has left, the remaining two hear
  // one each.
  await heardBy(ines.page, owen.page, hana.page).toEqual([2, 2, 2]);
  await ines.page.getByText('3 of 7').waitFor();
  await button(owen.page, 'Leave').click();
  await heardBy(ines.page, hana.page).toEqual([1, 1]);
  await button(hana.page, 'Leave').click();
  // Ines presses nothing here: once the last of the others has gone, the call ends for her by
  // itself.
  await ines.page.getByText('Call ended').waitFor();
});
