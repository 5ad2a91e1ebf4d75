/*
 * Checks that the bar of an ended channel shows unsent text, first from a draft and then from an
 * unfinished edit.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { groupConversationOf } from '../data/records/conversation';
import type { ChatMessage } from '../data/records/message';
import { changeDraft, draftKey } from '../messages/composer/drafts';
import { editKey, keepEdit } from '../messages/item/unfinished-edits';
import { ClosedBar } from './channel-end';

it('what was being written when a channel ended can still be read there', () => {
  const channel = groupConversationOf({ id: 12, name: 'weir', membership_status: 'removed' });
  const { rerender } = render(<ClosedBar channel={channel} messages={[]} />);
  expect(screen.queryByRole('region', { name: 'Not sent' })).toBeNull();
  changeDraft(draftKey(null, 12), () => ({ text: 'The **gate** is open' }));
  rerender(<ClosedBar channel={channel} messages={[]} />);
  // A function, so that each check looks the region up anew after a render.
  const unsent = () => screen.getByRole('region', { name: 'Not sent' }).textContent;
  // The asterisks are gone because the box renders the text as a message does.
  expect(unsent()).toContain('The gate is open');

  // The edit is kept under message 7, so the next render has to pass that message in.
  keepEdit(editKey(7), { of: 'Dry', text: 'Dry since noon', ids: [] });
  rerender(<ClosedBar channel={channel} messages={[{ id: 7 } as unknown as ChatMessage]} />);
  expect(unsent()).toContain('Dry since noon');
});
