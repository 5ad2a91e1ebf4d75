import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { groupConversationOf } from '../data/records/conversation';
import { changeDraft, draftKey } from '../messages/composer/drafts';
import { ClosedBar } from './channel-end';

it('what was being written when a channel ended can still be read there', () => {
  const channel = groupConversationOf({ id: 12, name: 'weir', membership_status: 'removed' });
  const { rerender } = render(<ClosedBar channel={channel} />);
  expect(screen.queryByRole('region', { name: 'Not sent' })).toBeNull();
  changeDraft(draftKey(null, 12), () => ({ text: 'The **gate** is open' }));
  rerender(<ClosedBar channel={channel} />);
  expect(screen.getByRole('region', { name: 'Not sent' }).textContent).toContain('The gate is open');
});
