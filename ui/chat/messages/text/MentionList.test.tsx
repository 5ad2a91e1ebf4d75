/*
 * Checks that the mention list adds the email to entries that share a name. The same two people
 * come from the users prop and from a stubbed fetch, so the outcome needs no server.
 */
import { render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { MentionList } from './MentionList';

afterEach(() => void vi.unstubAllGlobals());

it('tells two of one name apart by their addresses', async () => {
  const data = [3, 4].map((id) => ({ id, name: 'Yusuf Demirel', email: `yusuf${id}@tarnfield.com` }));
  vi.stubGlobal('fetch', async () => Response.json({ data }));
  const users = data.map((person) => ({ ...person, avatar: '' }));
  render(<MentionList users={users} onSelectUser={() => {}} onClose={() => {}} canMentionAll />);
  await screen.findAllByTitle('yusuf3@tarnfield.com');
  // textContent joins name and address without a blank; "All Members" comes last and has no
  // address.
  expect(screen.getAllByRole('option').map(({ textContent }) => textContent)).toEqual([
    'Yusuf Demirelyusuf3@tarnfield.com',
    'Yusuf Demirelyusuf4@tarnfield.com',
    'All Members',
  ]);
});
