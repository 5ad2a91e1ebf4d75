import { beforeEach, expect, test, vi } from 'vitest';
import { fire, listen } from '../../core/events';
import { INES as EMPLOYEE, Refused, serve, signedIn } from '../../core/session/fixtures';
import { createSession } from '../../core/session/session';
import { groupConversationOf } from '../data/records/conversation';
import { applyChange, chatStore } from '../data/store';
import { channelCreation, deleteChannel, leaveChannel, renameChannel } from './channel-operations';
import { viewNow } from './view';

vi.mock('../../core/toast', () => ({ toast: { error: vi.fn(), success: vi.fn(), info: vi.fn() } }));

const channel = groupConversationOf({ id: 501, name: 'gauge-firmware' });
let refusal: Refused | undefined;

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  // Read at the time of each request, so a test can switch from refusal to consent without serving
  // the routes again.
  const answer = () => refusal;
  serve({ '/chat/groups/501': answer, '/chat/groups/501/leave': answer, '/chat/group/501': answer });
  createSession().setAuth(signedIn(1, { employee: { ...EMPLOYEE, company_id: 1 } }));
  fire('workspace:changed');
});

test('a channel of which only the answer was lost is not made a second time', async () => {
  // The name and the creator have to match what is sent, or the retry would not take this channel
  // for its own.
  const made = { id: 502, name: 'weirs', created_by: EMPLOYEE.id };
  const sent = serve({
    '/chat/create-group': () => {
      throw new TypeError('Failed to fetch');
    },
    '/chat/contacts': { data: { contacts: [], groups: [made] } },
    '/chat/groups/502/add-members': {},
  });
  // An empty list, not a missing one: the creation notes that no channel was there before. Were it
  // missing, the contacts would be loaded first, and 502 would count as an older channel.
  applyChange((state) => ({ ...state, groups: [] }));
  const create = channelCreation();
  await expect(create({ name: 'weirs', members: [] })).rejects.toThrow();
  // Whoever gives up finds it in the list.
  await vi.waitFor(() => expect(chatStore.getState().groups).toMatchObject([{ name: 'weirs' }]));
  await create({ name: 'weirs', members: [103] });
  // There is one creation only. The first look at the contacts follows the failure, the second is
  // the retry searching for the channel. It finds 502, and as the members went from none to 103,
  // only that one is added.
  expect(sent.map(({ path }) => path)).toEqual([
    '/chat/create-group',
    '/chat/contacts',
    '/chat/contacts',
    '/chat/groups/502/add-members',
  ]);
  expect(viewNow().open.groupId).toBe(502);
});

test.each([
  ['group_deleted', () => deleteChannel(channel)],
  ['member_left', () => leaveChannel(channel)],
  ['group_updated', () => renameChannel(channel, 'gauges')],
])('the members hear of "%s" once the server has agreed', async (type, action) => {
  const told: string[] = [];
  const end = listen('group-notification-local', (event) => void told.push(event.type));
  // The refused request throws before anything is announced, so nobody hears of a change that did
  // not happen.
  refusal = new Refused(403);
  await expect(action()).rejects.toThrow();
  expect(told).toEqual([]);
  refusal = undefined;
  await action();
  expect(told).toEqual([type]);
  end();
});
