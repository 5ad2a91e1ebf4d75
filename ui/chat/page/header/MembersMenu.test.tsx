/*
 * Checks that opening the members popover leaves the focus where a stray key does no harm.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test } from 'vitest';
import { serve } from '../../../core/session/fixtures';
import { groupConversationOf } from '../../data/records/conversation';
import { MembersMenu } from './MembersMenu';

test('a blank after a look at the members removes nobody', async () => {
  const sent = serve({});
  const channel = groupConversationOf({ id: 502, name: 'weir', created_by: 101 });
  const members = [
    { id: 101, name: 'Ines Halvorsen' },
    { id: 103, name: 'Owen Treharne' },
  ];
  render(<MembersMenu channel={channel} members={members} me={101} />);
  await userEvent.click(screen.getByRole('button', { name: 'Members, 2' }));
  const remove = screen.getByRole('button', { name: 'Remove Owen Treharne' });
  // The blank goes to whatever has the focus. Were that the remove button, it would be pressed and
  // a request other than a GET would be sent.
  await userEvent.keyboard(' ');
  expect(sent.filter(({ method }) => method !== 'GET')).toEqual([]);
  // One Tab still reaches the button by keyboard.
  await userEvent.tab();
  expect(document.activeElement).toBe(remove);
});
