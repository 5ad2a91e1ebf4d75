import { expect, test } from 'vitest';
import { active, joined, left, listed, type Presences, withPresence } from './presence';

const NOW = '2026-03-02T09:00:00Z';
const status = (known: Presences) => [...known].map(([id, entry]) => `${id} ${entry.status}`);
const start = joined(withPresence(new Map(), 2, { status: 'away' }), {
  id: 'employee_1',
  info: { name: 'Owen' },
});
const row = (employee_id: number, last_seen_at?: string) => ({
  employee_id,
  last_seen_at,
  presence_status: 'offline' as const,
});

test('an older list does not end the presence of somebody who is here', () => {
  const known = listed(start, [row(1, NOW), row(2, NOW), row(3)], (_, entry) => entry.status !== 'online');
  expect(status(known)).toEqual(['2 offline', '1 online', '3 offline']);
  expect(status(listed(start, [row(1, NOW), row(2)], ({ last_seen_at }) => Boolean(last_seen_at)))).toEqual([
    '2 away',
    '1 offline',
  ]);
});

test('anyone who types is here, and anyone who leaves the channel is not', () => {
  const gone = left(start, { id: 'employee_1' }, NOW);
  expect(gone.get(1)).toMatchObject({ userName: 'Owen', status: 'offline', lastSeen: NOW });
  expect(active(gone, 1, 'Another name').get(1)).toMatchObject({ userName: 'Owen', status: 'online' });
  expect(active(start, 2)).toBe(start);
  expect(joined(start, { id: 'employee_x' })).toBe(start);
});
