/*
 * Renders the trash view against a stubbed `fetch` and checks what a person reads there. One test
 * goes from loading through a restore to the row's disappearance, the other shows a refused load.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { fire } from '../../core/events';
import { toast } from '../../core/toast';
import { TaskTrashView } from './TaskTrashView';

afterEach(() => {
  fire('workspace:changed');
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString();
/**
 * One entry for each wording: 2.5 days reads as 3, half a day as the singular, and a past date as
 * today.
 */
const ENTRIES = [
  { id: 1, task_id: 11, identifier: 'GF-94', title: 'Lid', purge_after: inDays(2.5) },
  { id: 2, task_id: 12, title: 'Card', purge_after: inDays(0.5) },
  { id: 3, task_id: 13, title: 'Shelves', purge_after: inDays(-1) },
];

it('says how long each deleted task can be brought back, and does it', async () => {
  const success = vi.spyOn(toast, 'success');
  const onRestored = vi.fn();
  // Only the method tells the restore, a POST, from the load of the list.
  vi.stubGlobal('fetch', async (_: string, { method }: RequestInit) =>
    Response.json({ status: true, data: method === 'POST' ? {} : { retention_days: 14, tasks: ENTRIES } }),
  );
  render(<TaskTrashView onRestored={onRestored} />);
  await screen.findByText("Deleted tasks stay here for 14 days, then they're removed for good.");
  for (const left of ['3 days left', '1 day left', 'Removed today']) screen.getByText(left);
  await userEvent.click(screen.getByRole('button', { name: 'Restore Card' }));
  // This entry has no identifier, so the text falls back to the task's id, 12, not the entry's id,
  // 2.
  expect(success).toHaveBeenCalledWith('Task restored', '#12 is back with its chat and time.');
  expect(onRestored).toHaveBeenCalledWith(12);
  // The row goes only after its fold, later than the callback.
  await waitFor(() => expect(screen.queryByText('Card')).toBeNull());
  screen.getByText('Lid');
});

it('says that it could not be loaded', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.stubGlobal('fetch', async () => Response.json({ message: 'Not today.' }, { status: 403 }));
  render(<TaskTrashView onRestored={vi.fn()} />);
  await screen.findByText('Not today.');
  screen.getByText('Trash is empty');
});
