/*
 * Checks how the bulk requests for activities cut up their ids and add up the answers. A stubbed
 * `fetch` hands the ids of each request to `answer`, whose queued results play the server's
 * replies in order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { activityRequests } from './activities';

const answer = vi.fn<(ids: number[]) => object | null>();

beforeEach(() => {
  answer.mockReset();
  vi.stubGlobal('fetch', async (_: string, { body }: RequestInit) => {
    const data = answer(JSON.parse(String(body)).ids);
    // A null from `answer` becomes a 404, which the requests take to mean that none of the
    // portion's ids was known.
    return data ? Response.json({ data }) : Response.json({}, { status: 404 });
  });
});
afterEach(() => void vi.unstubAllGlobals());

const ids = Array.from({ length: 250 }, (_, index) => index + 1);
const [first, second, third] = [ids.slice(0, 100), ids.slice(100, 200), ids.slice(200)];

test('many activities are marked in portions, and what is gone is told apart', async () => {
  answer
    .mockReturnValueOnce({ ids: [1, 2], not_found_ids: [3], updated_count: '2' })
    .mockReturnValueOnce(null)
    .mockReturnValueOnce({});
  expect(await activityRequests.setActivitiesReadState(ids, 'unread')).toEqual({
    ids: [1, 2, ...third],
    notFoundIds: [3, ...second],
    updatedCount: 2,
  });
  expect(answer.mock.calls).toEqual([[first], [second], [third]]);
});

test('what the server does not know any more counts as deleted', async () => {
  answer
    .mockReturnValueOnce({ deleted_ids: [1], not_found_ids: [2], deleted_count: 1 })
    .mockReturnValueOnce(null)
    .mockReturnValueOnce({ deleted_count: 50 });
  // The count is 1 + 0 + 50: the 404 adds its hundred ids to the removed ones but nothing to the
  // number.
  expect(await activityRequests.bulkDeleteActivities(ids)).toEqual({
    removedIds: [1, 2, ...second, ...third],
    deletedCount: 51,
  });
});
