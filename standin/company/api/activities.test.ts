/*
 * Runs the activity and search endpoints against a running demo company, through the same requests
 * a client would send. The first test lets a colleague's group message create an activity, then
 * marks it read, unread and deleted, checking the unread count after each step. The second
 * compares what different employees find with the same words.
 */
import { expect, test } from 'vitest';
import { OWEN, testCompany } from '../testing';

const server = testCompany();
const { ask, signIn } = server;

test('a mention joins the activity of whoever it names, where it is read, unread and deleted', async () => {
  const token = await signIn();
  // Unwraps the `data` of the reply, so the expectations below speak of the payload alone.
  const asInes = async (method: string, path = '', body?: object) =>
    (await ask(method, `/chat/activities${path}`, body, token)).body.data;
  const unread = async () => (await asInes('GET', '/unread-count')).unread_count;
  await asInes('POST', '/mark-all-read');
  const before = await asInes('GET');
  // Thirteen is the default page size, so this is one full page.
  expect(before.data).toHaveLength(13);

  const said = { group_id: 501, message: '@101 @103 the build is on the gauge.' };
  await server.controls.as(OWEN, 'POST', '/chat/group/send', said);
  const [mention] = (await asInes('GET')).data;
  expect(mention).toMatchObject({
    title: 'Owen Treharne mentioned you in gauge-firmware',
    data: { type: 'message_mention', mentioner_id: 103, group_id: 501 },
    is_read: false,
  });
  expect(await unread()).toBe(1);

  // Id 1 is no activity of this employee: it has to come back as not found without stopping the
  // other one.
  const both = { ids: [mention.id, 1] };
  expect(await asInes('POST', '/bulk-read', both)).toEqual({
    ids: [mention.id],
    not_found_ids: [1],
    updated_count: 1,
  });
  expect(await unread()).toBe(0);
  await asInes('POST', '/bulk-unread', both);
  expect(await unread()).toBe(1);
  expect(await asInes('POST', '/bulk-delete', both)).toMatchObject({ deleted_ids: [mention.id] });
  expect(await unread()).toBe(0);
  // With the new activity gone, the first page is again exactly what it was, so the bulk calls
  // touched nothing else.
  expect(await asInes('GET')).toEqual(before);
});

test('a search finds what the employee may read, by text and by the names of files', async () => {
  const search = async (query: string, email?: string) => {
    const answer = await ask('GET', `/chat/search?type=all&query=${query}`, undefined, await signIn(email));
    return answer.body.data;
  };
  expect((await search('KEY SAFE')).messages).toMatchObject([{ sender_info: { name: 'Owen Treharne' } }]);
  // The same words in another case, but asked by an employee who may not read that message.
  expect((await search('key safe', 'greta.olofsson@tarnfield.com')).total_results).toBe(0);
  expect((await search('crane-offer')).messages).toMatchObject([{ type: 'pdf', search_highlight: null }]);
});
