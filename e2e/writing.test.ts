/** Ines writes with everything that the field offers, and Owen gets exactly that. */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import type { Company } from '../standin/company';
import { controlsOf } from '../standin/company/client';
import { findChromium } from '../standin/electron/chromium/find';
import { openBrowser, startCompanyWithInterface } from './browser';
import { sendSignIn } from './sign-in';

const OWEN = 'owen.treharne@tarnfield.com';
/**
 * Chromium then records a generated sound and grants the microphone without asking, so the tests
 * need neither a device nor a person.
 */
const MICROPHONE = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];

/**
 * One company serves the whole file. Messages and changed tasks stay there from test to test,
 * while each openChat starts with a call for a browser of its own.
 */
let company: Company;
beforeAll(async () => {
  company = await startCompanyWithInterface();
});
afterAll(() => company?.stop());

async function openChat(name: string) {
  const { page, close } = await openBrowser(MICROPHONE);
  onTestFinished(close);
  await page.goto(`${company.url}/login`);
  await sendSignIn(page);
  await page.getByRole('link', { name: 'Chat' }).click();
  const open = (chat: string) =>
    page.getByLabel('Conversations').getByRole('button', { name: chat }).first().click();
  await open(name);
  return { page, open, field: page.getByRole('textbox', { name: 'Message' }) };
}

/**
 * Gives undefined as long as nothing was sent to the path and otherwise the latest body, which may
 * still be that of an earlier message. Hence the polls for a content that belongs to the new one.
 */
const lastSent = async (path: string) => (await controlsOf(company.url).requests(path)).at(-1)?.body;

test('formatting, mentions, emoji and files wait as a draft and arrive as they were meant', async () => {
  const { page, open, field } = await openChat('spring-site-visits');
  await field.click();
  await page.keyboard.type('- ');
  await page.getByRole('button', { name: 'Mention someone' }).dblclick({ delay: 50 });
  await page.keyboard.type('ha');
  await page.keyboard.press('Enter');
  await field.getByText('@Hana Sakamoto').dblclick();
  await page.keyboard.type('@ow');
  await page.keyboard.press('Enter');
  await page.keyboard.type('@le');
  for (const key of ['Enter', 'Backspace', 'Backspace']) await page.keyboard.press(key);
  await page.keyboard.type('**up** @104 :siren: ');
  // This emoji consists of two UTF-16 units. One Backspace has to remove both, or half a character
  // would be sent.
  await page.keyboard.insertText('🙈');
  await page.keyboard.press('Backspace');
  await page.getByRole('button', { name: 'Open emoji picker' }).click();
  await page.getByLabel('Search emoji').fill('rocket');
  await page.keyboard.press('Enter');
  await page.getByRole('img', { name: '🚀' }).waitFor();
  await page.locator('input[type=file][multiple]').setInputFiles([
    { name: 'notes.txt', mimeType: 'text/plain', buffer: Buffer.from('Hello') },
    { name: 'empty.txt', mimeType: 'text/plain', buffer: Buffer.from('') },
  ]);
  await page.getByText('The selected file is empty or corrupted.').waitFor();
  await open('general');
  // The other chat has a draft of its own. A field without text still holds an empty line, which
  // reads as a single line break.
  await expect.poll(() => field.innerText()).toBe('\n');
  await page.reload();
  await open('spring-site-visits');
  await page.getByRole('button', { name: 'Remove notes.txt' }).waitFor();
  await field.press('Enter');
  await expect
    .poll(() => lastSent('/chat/group/send'))
    .toMatchObject({
      message: '- @103 **up** @\u2063104 🚨 🚀',
      attachments: [{ file_name: 'notes.txt', type: 'file' }],
    });
  await expect.poll(() => field.innerText()).toBe('\n');
});

test('what is written while a file uploads, or when it could not, stands below its caption', async () => {
  const { page, field } = await openChat('Hana Sakamoto');
  const { fault } = controlsOf(company.url);
  const attach = (name: string) =>
    page
      .locator('input[type=file][multiple]')
      .setInputFiles([{ name, mimeType: 'text/plain', buffer: Buffer.from('Hello') }]);
  // Each file name goes with one way to send. The names differ, so the poll at the end cannot be
  // satisfied by the message of the round before.
  const sendings = {
    'log.txt': () => page.keyboard.press('Enter'),
    async 'list.txt'() {
      await page.getByRole('button', { name: 'Send message' }).click();
      // A button under the pointer has lent its title.
      await field.hover();
    },
  };
  for (const [file_name, send] of Object.entries(sendings)) {
    await fault({ method: 'PUT', path: '*', delayMs: 2000 });
    await attach(file_name);
    await page.keyboard.type('The log');
    // Whoever has corrected a word is not at the end.
    await page.keyboard.press('ArrowLeft');
    await send();
    await page.getByText('Still uploading', { exact: true }).last().waitFor();
    // The caret stood before the last letter of 'The log'. The new words still have to go on a
    // line below and must not split it into 'The loWhich gauge is next?g'.
    await page.keyboard.type('Which gauge is next?');
    // The first attempt to send was held back by the upload. Once this title is gone, Enter sends
    // the caption and the addition together.
    await page.getByTitle('Uploading attachments...').waitFor({ state: 'detached' });
    await field.press('Enter');
    await expect
      .poll(() => lastSent('/chat/send'))
      .toMatchObject({ message: 'The log\nWhich gauge is next?', file_name });
  }

  await fault({ method: 'PUT', path: '*', cut: 'request' });
  await attach('map.txt');
  await page.keyboard.type('The map');
  await page.getByTitle('Some attachments failed').waitFor();
  // With a failed file this sends nothing, but what is typed next goes below the caption as
  // before. After the file is removed, the second Enter sends both lines.
  await page.keyboard.press('Enter');
  await page.keyboard.type('Who has it?');
  await page.getByRole('button', { name: 'Remove map.txt' }).click();
  await page.keyboard.press('Enter');
  await expect.poll(() => lastSent('/chat/send')).toMatchObject({ message: 'The map\nWho has it?' });
});

test('a part number is drawn with the signs that were typed', async () => {
  const { page } = await openChat('Owen Treharne');
  // Were the x between two digits drawn as a ×, both messages would come out equally wide.
  const widthOf = async (message: string) => {
    await controlsOf(company.url).as(OWEN, 'POST', '/chat/send', { receiver_id: 101, message });
    return page
      .locator('article')
      .getByText(message)
      .evaluate((line) => {
        const words = document.createRange();
        words.selectNodeContents(line);
        return words.getBoundingClientRect().width;
      });
  };
  // The letter is narrower than the sign.
  expect(await widthOf('Part 3x4-B')).toBeLessThan(await widthOf('Part 3×4-B'));
});

test('a link says where it leads, whatever its words say', async () => {
  const { page } = await openChat('Owen Treharne');
  const message = '[https://tarnfield.com/login.html](https://evil.test)';
  await controlsOf(company.url).as(OWEN, 'POST', '/chat/send', { receiver_id: 101, message });
  const link = page.getByRole('link', { name: 'https://tarnfield.com/login.html (evil.test)' });
  await link.waitFor();
  expect(await link.getAttribute('title')).toBe('https://evil.test');
});

test('a recording waits in its chat, is heard before it is sent, and goes out with its length', async () => {
  const { page, open, field } = await openChat('Hana Sakamoto');
  await field.fill('Listen:');
  // Taken before the press, so the time up to the pause is at least as long as the recording. If
  // 1.4 seconds pass, `most` is 2, and the length must lie between 1 and 2.
  const begun = Date.now();
  await page.getByRole('button', { name: 'Record voice message' }).click();
  await page.getByText('0:01').waitFor();
  await page.getByRole('button', { name: 'Pause' }).click();
  await page.getByText('Paused').waitFor();
  const most = Math.ceil((Date.now() - begun) / 1000);
  await open('general');
  await open('Hana Sakamoto');
  await page.getByRole('button', { name: 'Play voice note' }).click();
  await page.getByRole('button', { name: 'Pause voice note' }).waitFor();
  await page.getByRole('button', { name: 'Send message' }).click();
  await expect
    .poll(() => lastSent('/chat/send'))
    .toMatchObject({ message: 'Listen:', type: 'voice', duration: expect.any(Number) });
  const { duration } = (await lastSent('/chat/send')) as { duration: number };
  expect(duration).toBeGreaterThanOrEqual(1);
  expect(duration).toBeLessThanOrEqual(most);
});

/** Where something is written, what opens its field, and the field's name. */
const FIELDS: [path: string, open: string | RegExp | undefined, field: string][] = [
  ['/gpt', undefined, 'Message'],
  ['/planner', /^New item on/, 'Title'],
  ['/calendar', 'New Meeting', 'Meeting Title *'],
  ['/tasks', 'New project', 'Project name'],
];

test('what is being written is there again when the page was loaded anew', async () => {
  const { page } = await openChat('general');
  for (const [path, open, name] of FIELDS) {
    const field = page.getByRole('textbox', { name, exact: true });
    // For /gpt there is no name, and this matches whatever button comes last. It is not pressed
    // there, because begin() looks at `open` first.
    const opener = page.getByRole('button', { name: open }).last();
    const begin = async () => {
      // Either may come first, and after a reload the restored field may be open already. first()
      // is needed because both can be there at once, which Playwright would refuse as ambiguous.
      await field.or(opener).first().waitFor();
      if (open && !(await field.isVisible())) await opener.click();
    };
    await page.goto(company.url + path);
    await begin();
    await field.fill(`Written on ${path}`);
    await page.reload();
    await begin();
    await expect.poll(() => field.inputValue()).toBe(`Written on ${path}`);
  }
});

test('nothing lies over the line that is being written', async () => {
  const { page } = await openChat('general');
  const isSeen = () =>
    page.evaluate(() => {
      const field = document.activeElement as HTMLElement;
      // A line in which nothing stands yet holds the caret itself.
      const place = getSelection()?.anchorNode;
      // In an ordinary field the line is the field itself. In an editable text it is the element
      // that holds the caret, or the parent of the text node that does.
      const line = !field.isContentEditable ? field : place instanceof Element ? place : place?.parentElement;
      const { x = 0, y = 0 } = line?.getBoundingClientRect() ?? {};
      // A bar or button lying over the line would be found instead of it. Outside the visible part
      // nothing is found, so a line that is scrolled away fails as well.
      return document.elementFromPoint(x + 9, y + 9) === line;
    });
  await page.goto(`${company.url}/invoicing`);
  await page.getByRole('button', { name: 'Create Invoice' }).click();
  for (let line = 1; line < 10; line++) {
    await page.getByRole('button', { name: 'Add Item' }).click();
    await page.getByLabel(`Description of line ${line}`).waitFor();
    await expect.poll(isSeen, { message: `line ${line} of an invoice` }).toBe(true);
  }

  const description = 'One more gauge.\n\n'.repeat(40);
  await controlsOf(company.url).as(OWEN, 'PUT', '/tasks/SV-36', { description });
  await page.goto(`${company.url}/tasks?taskId=902`);
  await page.getByRole('article').getByRole('heading', { level: 1 }).click();
  await page.keyboard.press('Tab');
  await expect.poll(isSeen, { message: 'end of a description' }).toBe(true);
  await page.keyboard.press('ControlOrMeta+Home');
  await expect.poll(isSeen, { message: 'start of a description' }).toBe(true);
});

test('whoever presses anywhere in a cell writes there', async () => {
  // Eighty words make the first row tall, with an empty cell beside them. A click in the middle of
  // that cell lies well below its one line and must still put the caret there.
  const description = `| Part | Until |\n| --- | --- |\n| ${'Seal '.repeat(80)} | |\n| Hose | Friday |`;
  await controlsOf(company.url).as(OWEN, 'PUT', '/tasks/SV-36', { description });
  const { page } = await openChat('general');
  await page.goto(`${company.url}/tasks?taskId=902`);
  const cell = page.getByRole('article').getByRole('cell').nth(1);
  await cell.click();
  await page.keyboard.type('Monday');
  expect(await cell.innerText()).toBe('Monday');
  await page.keyboard.press('Shift+Enter');
  await page.keyboard.type('or later');
  // This is near the left edge of the first line, so the caret goes before 'Monday'. The break
  // from Shift+Enter has kept both lines in one paragraph.
  await cell.getByRole('paragraph').click({ position: { x: 1, y: 5 } });
  await page.keyboard.type('On ');
  expect(await cell.innerText()).toBe('On Monday\nor later');
});

test('whoever only reads a description sees its last two lines', async () => {
  const konstantinos = 'konstantinos.papadimitriou@tarnfield.com';
  // Two spaces before a line break keep it in Markdown, so the last paragraph has two lines.
  const description = 'Oak, 80 cm.\n\nFriday at 9.  \nBring the drill.';
  await controlsOf(company.url).as(konstantinos, 'PUT', '/tasks/KT-3', { description });
  const { page } = await openChat('general');
  await page.goto(`${company.url}/tasks?taskId=950`);
  await page.getByText('Oak, 80 cm.').waitFor();
  expect(await page.getByText('Bring the drill.').isVisible()).toBe(true);
});

test.each([
  ['a new task, where it leads to a button', '/tasks'],
  ['a task about which nobody has written yet, where it leads to the first message', '/tasks?taskId=911'],
])(
  'whoever presses Tab between two words of %s, writes on there, and leaves it by Tab alone',
  async (_, path) => {
    const { page } = await openChat('general');
    await page.goto(company.url + path);
    if (path === '/tasks') await page.getByRole('button', { name: 'New task C' }).click();
    const text = page.getByRole('textbox', { name: 'Description' });
    await text.click();
    await page.keyboard.type('Diesel');
    // The words typed straight after this Tab still have to land in the text, parted from the
    // first by a space.
    await page.keyboard.press('Tab');
    await page.keyboard.type('40 litres');
    expect(await text.innerText()).toBe('Diesel 40 litres');
    await page.keyboard.press('Tab');
    // Typed straight after the Tab, the letter could still go into the text, as '40 litres' did.
    // After this pause it must not.
    await page.waitForTimeout(1100);
    await page.keyboard.type('x');
    expect(await text.innerText()).toBe('Diesel 40 litres');
  },
);

test('the minutes of a meeting stay as they were typed while its form is scrolled', async () => {
  const { page } = await openChat('general');
  await page.goto(`${company.url}/calendar`);
  await page.getByRole('button', { name: 'New Meeting' }).click();
  const minutes = page.getByLabel('Duration in minutes');
  await minutes.fill('75');
  // The field has the focus from fill() and now lies under the pointer. In that state a browser
  // may count a number field up or down with the wheel.
  await minutes.hover();
  await page.mouse.wheel(0, 60);
  // The browser acts on it later.
  await page.evaluate(
    () => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))),
  );
  expect(await minutes.inputValue()).toBe('75');
});

test('anyone who writes while a colleague calls finds every letter once the call is over', async () => {
  const { page, field } = await openChat('Hana Sakamoto');
  const { as, isHeard } = controlsOf(company.url);
  // The page must be listening on its channel before the colleague calls, or it could miss the
  // call.
  await expect.poll(() => isHeard('private-user_101')).toBe(true);
  // Writes while the dialog of the call is open and gives back a function that ends the call, so a
  // test can do more in between. The dialog must be there first, or the words would be typed
  // before the call.
  const writeOverCall = async (words: string) => {
    const { data } = await as<{ data: { call: { id: number } } }>(OWEN, 'POST', '/calls', {
      callee_ids: [101],
    });
    await page.getByRole('dialog', { name: 'Incoming call' }).waitFor();
    await page.keyboard.type(words);
    return () => as(OWEN, 'POST', `/calls/${data.call.id}/end`);
  };
  await page.getByRole('link', { name: 'Tasks' }).click();
  await page.getByRole('button', { name: 'Flood alert is sent twice' }).click();
  const cells = page.getByRole('article').getByRole('cell');
  await cells.first().click();
  await page.keyboard.press('End');
  // The tab in the words leads to the next cell: 'March 4' becomes 'March 4 or 5', and the rest
  // stands in a cell of its own.
  const endInTable = await writeOverCall(' or 5\t× 2:12 AM');
  await endInTable();
  await expect
    .poll(() => cells.allInnerTexts())
    .toEqual(expect.arrayContaining(['March 4 or 5', '× 2:12 AM']));

  await page.getByRole('link', { name: 'Chat' }).click();
  // The task has a field of that name as well.
  await page.getByRole('navigation', { name: 'Conversations' }).waitFor();
  await field.click();
  await page.keyboard.type('1. posts');
  await page.keyboard.press('Shift+Enter');
  const endInList = await writeOverCall('2. bolts, *now*');
  await endInList();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await expect.poll(() => field.getByRole('listitem').allInnerTexts()).toEqual(['posts', 'bolts, now']);
  await field.clear();

  await page.keyboard.type('gate');
  const end = await writeOverCall(' is 2 × 3 m');
  // The call has not ended yet: what is typed now belongs before the words already written, not
  // after them.
  await page.keyboard.press('Home');
  await page.keyboard.type('The ');
  await end();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await expect.poll(() => field.innerText()).toBe('The gate is 2 × 3 m');

  await page.keyboard.press('End');
  const endNext = await writeOverCall(' again');
  // The chat is left before the call ends, so the words have to be in its draft when it is opened
  // again.
  await page.evaluate(() => history.back());
  await endNext();
  await page.getByRole('link', { name: 'Chat' }).click();
  await expect.poll(() => field.innerText()).toBe('The gate is 2 × 3 m again');

  await field.click();
  // The call is not ended this time: the page is loaded anew in the middle of it, and the words
  // must be kept by then.
  await writeOverCall(', and dry');
  await page.reload();
  await expect.poll(() => field.innerText()).toBe('The gate is 2 × 3 m again, and dry');
});

test('no notice lies over the controls of a call, and they lie over no message beside it, nor over its menu', async () => {
  const { page, field } = await openChat('Hana Sakamoto');
  const { as, isHeard } = controlsOf(company.url);
  await expect.poll(() => isHeard('private-user_101')).toBe(true);
  await as(OWEN, 'POST', '/calls', { callee_ids: [101] });
  await page.getByRole('button', { name: 'Accept' }).click();
  await page.getByRole('button', { name: 'Minimize' }).waitFor();
  await as(OWEN, 'POST', '/chat/group/send', { group_id: 501, message: 'Which gate?' });
  await page.getByRole('region', { name: 'Notifications (F8)' }).getByText('Which gate?').waitFor();
  // A trial click checks that the button could be pressed and that nothing else would get the
  // click, but does not press. The short limit keeps the test from waiting until the notice is
  // gone.
  for (const name of ['Mic', 'Minimize', 'Leave'])
    await page.getByRole('button', { name, exact: true }).click({ trial: true, timeout: 1000 });

  await page.getByRole('button', { name: 'Minimize' }).click();
  await field.fill('Owen says:\n'.repeat(9));
  const call = page.getByRole('status', { name: 'Call with' });
  for (const [above, below] of [
    [page.getByRole('region', { name: 'Messages', exact: true }), call],
    [call, field],
  ] as const) {
    // The lower edge of one has to lie above the upper edge of the next: a region at 60 with a
    // height of 400 ends at 460, so the call must start below that. A missing box for the second
    // counts as 0 and fails.
    const { y = 0, height = 0 } = (await above.boundingBox()) ?? {};
    expect(y + height).toBeLessThan((await below.boundingBox())?.y ?? 0);
  }

  // What opens there lies over them: the last message can still be corrected.
  await field.fill('At the weir');
  await field.press('Enter');
  await page.setViewportSize({ width: 1280, height: 590 });
  await page.getByRole('article').filter({ hasText: 'At the weir' }).hover();
  await page.getByRole('button', { name: 'More actions' }).click();
  for (const name of ['Copy', 'Pin', 'Edit', 'Delete'])
    await page.getByRole('menuitem', { name, exact: true }).click({ trial: true, timeout: 1000 });
});

test('what was written and attached just before the browser died is there again', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'rivive-died-'));
  // A dying browser may still write to its folder, so the removal is tried again.
  onTestFinished(() => rm(folder, { recursive: true, force: true, maxRetries: 10 }));
  async function start() {
    // A persistent context keeps its storage in the folder, where the second start finds it. An
    // ordinary one would begin empty.
    const context = await chromium.launchPersistentContext(folder, { executablePath: findChromium() });
    const page = context.pages()[0] ?? (await context.newPage());
    const visit = async (path: string) => {
      await page.goto(company.url + path);
      await page
        .getByRole('button', { name: 'Open profile menu' })
        .or(page.getByLabel('Email Address'))
        .waitFor();
    };
    return { context, page, visit, field: page.getByRole('textbox', { name: 'Message', exact: true }) };
  }
  const first = await start();
  await first.visit('/login');
  await sendSignIn(first.page);
  await first.page.getByRole('link', { name: 'Rivive', exact: true }).click();
  await first.field.pressSequentially('Compare these two offers');
  await first.page
    .locator('main input[type=file]')
    .setInputFiles({ name: 'offer.txt', mimeType: 'text/plain', buffer: Buffer.from('Hello') });
  const onDisk = () =>
    first.page.evaluate(
      () =>
        new Promise<string>((resolve) => {
          const opening = indexedDB.open('rivive');
          opening.onsuccess = () => {
            // One transaction covers both stores, so the count and the texts belong to the same
            // moment. Both results are there when it completes.
            const reading = opening.result.transaction(['texts', 'files']);
            const texts = reading.objectStore('texts').getAll();
            const files = reading.objectStore('files').count();
            reading.oncomplete = () => resolve(`${files.result} ${JSON.stringify(texts.result)}`);
          };
        }),
    );
  // The browser may die only after the text and one file are stored; the leading 1 is the number
  // of files.
  await expect.poll(onDisk).toMatch(/^1 .*Compare these two offers/);
  const died = first.context.waitForEvent('close');
  const browser = await first.context.newCDPSession(first.page);
  void browser.send('Browser.crash').catch(() => {});
  await died;

  const { context, page, visit, field } = await start();
  onTestFinished(() => context.close());
  await visit('/gpt');
  // A session that had only begun is gone as well.
  if (await page.getByLabel('Email Address').isVisible()) await sendSignIn(page);
  await page.getByRole('link', { name: 'Rivive', exact: true }).click();
  await expect.poll(() => field.inputValue()).toBe('Compare these two offers');
  await page.getByRole('list', { name: 'Attached' }).getByText('offer.txt').waitFor();
});
