/*
 * Loads a channel's pictures and files, then fires events for new and deleted messages and checks
 * which ids each list holds.
 */
import { expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { followEvents } from './events';
import { mediaList } from './media-lists';
import { CHANNEL, serverMessage } from './state/fixtures';

test('the pictures and files of a chat follow what is sent and taken back', async () => {
  const file = (id: number, type: string, file_name = `a.${type}`) =>
    serverMessage(id, { group_id: 501, attachments: [{ file_url: `k/${id}`, file_name, type }] });
  const answer = (kind: string) => async () => ({ data: { [kind]: { data: [file(1, 'pdf')] } } });
  // The address decides the kind, so both lists begin with id 1.
  vi.stubGlobal('fetch', async (address: string) =>
    Response.json(await answer(address.includes('/images') ? 'images' : 'files')()),
  );
  followEvents();
  const [images, files] = [mediaList(CHANNEL, 'images'), mediaList(CHANNEL, 'files')];
  await Promise.all([images.loadMore(), files.loadMore()]);
  // Voice note 4 enters neither list, film 3 counts as a file, and 5 stands once though it comes
  // twice.
  for (const message of [
    file(2, 'image'),
    file(3, 'video'),
    file(4, 'voice'),
    file(5, 'pdf'),
    file(5, 'pdf'),
  ])
    fire('pusher:new_message', { group_id: 501, message: message as object });
  const ids = (list: typeof images) => list.store.getState().items.map(({ id }) => id);
  expect([ids(images), ids(files)]).toEqual([
    [2, 1],
    [5, 3, 1],
  ]);
  // Only the files hold 3, so the pictures have nothing to lose.
  fire('pusher:message_deleted', { group_id: 501, message_id: 3 });
  expect(ids(files)).toEqual([5, 1]);
});
