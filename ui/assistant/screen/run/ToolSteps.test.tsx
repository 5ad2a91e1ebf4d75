import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ToolSteps } from './ToolSteps';

test('a double click decides on one change, not also on the one that takes its place', () => {
  const onDecision = vi.fn();
  const step = (id: string, status: 'approval' | 'done') => ({
    id,
    status,
    name: 'create_task',
    input: {},
    preview: `Create task "${id}"`,
  });
  const show = (status: 'approval' | 'done') => (
    <ToolSteps steps={[step('one', status), step('two', 'approval')]} onDecision={onDecision} />
  );
  const { rerender } = render(show('approval'));
  const approve = () => screen.getAllByRole('button', { name: 'Approve' })[0] as HTMLElement;
  fireEvent.click(approve(), { detail: 1 });
  rerender(show('done'));
  fireEvent.click(approve(), { detail: 2 });
  expect(onDecision.mock.calls).toEqual([['one', true]]);
  // The button is gone. The next press of Tab goes on from where it was.
  expect(document.activeElement).toBe(screen.getAllByRole('listitem')[0]);
  fireEvent.click(approve(), { detail: 1 });
  expect(onDecision).toHaveBeenLastCalledWith('two', true);
});
