/*
 * Renames a chat in the sidebar by keys alone and checks that the new title is reported, that the
 * chat is not opened and that focus ends on the row's own button.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { AssistantHistorySidebar } from './AssistantHistorySidebar';

test('a chat that is renamed by keyboard keeps the keyboard, and is not opened', async () => {
  const at = new Date().toISOString();
  const told = { onRenameChat: vi.fn(), onOpenChat: vi.fn() };
  const ignored = { onNewChat: vi.fn(), onDeleteChat: vi.fn(), onRetry: vi.fn(), onCollapse: vi.fn() };
  render(
    <AssistantHistorySidebar
      chats={[{ id: 'c', title: 'Shift plan', preview: '', createdAt: at, updatedAt: at }]}
      currentChatId={null}
      isLoading={false}
      loadError=""
      syncLabel=""
      notice=""
      {...told}
      {...ignored}
    />,
  );
  screen.getByRole('button', { name: 'Rename chat' }).focus();
  await userEvent.keyboard('{Enter}Crew{Enter}');
  expect(told.onRenameChat).toHaveBeenCalledWith('c', 'Crew');
  expect(told.onOpenChat).not.toHaveBeenCalled();
  // The chats passed in stay as they were, so after the rename the row still bears the title Shift
  // plan.
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Shift plan' }));
});
