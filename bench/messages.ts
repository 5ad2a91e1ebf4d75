import type { BenchPage } from './messages-page/main';
import { openPage } from './page';
import { median, type Row, undisturbed } from './row';

declare const bench: BenchPage;

const MARKDOWN_ROUNDS = 15;
const OPENING_ROUNDS = 40;
const WRITING_ROUNDS = 5;
const SENTENCE = 'The post is straight, the water stands at 1.42 m. ';

/** Ten thousand messages: turning their texts into views, opening their list at its end, and writing below it. */
export async function messages(): Promise<Row[]> {
  const { page, close } = await openPage('messages-page');

  const markdown: number[] = [];
  const opening = { plain: [] as number[], formatted: [] as number[] };
  for (let round = 0; round < MARKDOWN_ROUNDS; round++)
    markdown.push(await page.evaluate(() => bench.markdown()));
  for (let round = 0; round < OPENING_ROUNDS; round++)
    for (const kind of ['plain', 'formatted'] as const) {
      opening[kind].push(await page.evaluate((what) => bench.open(what), kind));
      await page.evaluate(() => bench.close());
    }
  const writing = { bare: [] as number[], composer: [] as number[] };
  for (let round = 0; round < WRITING_ROUNDS; round++)
    for (const field of ['bare', 'composer'] as const) {
      await page.evaluate((isBare) => bench.write(isBare), field === 'bare');
      await page.locator('[data-chat-input]').focus();
      await page.keyboard.type(SENTENCE, { delay: 30 });
      writing[field].push(...(await page.evaluate(() => bench.keyTimes())));
      await page.evaluate(() => bench.close());
    }
  await close();
  return [
    { name: '10,000 Markdown texts to views / to tokens', value: median(markdown), limit: 3 },
    {
      name: 'opening 10,000 formatted messages / as many plain rows',
      value: undisturbed(opening.formatted) / undisturbed(opening.plain),
      limit: 1.3,
    },
    {
      name: 'a key in the composer below 10,000 messages that grow / in a bare field',
      value: undisturbed(writing.composer) / undisturbed(writing.bare),
      limit: 1.5,
    },
  ];
}
