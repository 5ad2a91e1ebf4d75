/*
 * Renders `ToolSteps` and presses its buttons as a browser would, to check what reaches
 * `onDecision`, where the focus goes and how a failed change looks. The new status is handed in by
 * rendering again, since the component takes it from its props.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { keepDoubleClicksTogether } from '../../../core/window/second-press';
import { ToolSteps } from './ToolSteps';

test('a double click decides on one change, not also on the one that takes its place', () => {
  onTestFinished(keepDoubleClicksTogether());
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
  // Looked up anew for each press: once "one" is done, the first Approve button belongs to "two".
  const approve = () => screen.getAllByRole('button', { name: 'Approve' })[0] as HTMLElement;
  // `detail` carries the click count, so 2 marks the second press of a double click.
  const press = (detail: number) => {
    const button = approve();
    fireEvent.pointerDown(button);
    fireEvent.mouseDown(button, { detail });
    fireEvent.click(button, { detail });
  };
  press(1);
  rerender(show('done'));
  press(2);
  expect(onDecision.mock.calls).toEqual([['one', true]]);
  // The button is gone. The next press of Tab goes on from where it was.
  expect(document.activeElement).toBe(screen.getAllByRole('listitem')[0]);
  // A fresh single press on the same button does count.
  press(1);
  expect(onDecision).toHaveBeenLastCalledWith('two', true);
});

test('the text of a change that has failed can still be read and copied', () => {
  const step = { id: 'one', name: 'create_task', input: {}, error: 'The server is busy.' } as const;
  render(<ToolSteps steps={[{ ...step, status: 'error', preview: 'Create task "Call Ana"' }]} />);
  expect(screen.getByText('Create task "Call Ana"').className).not.toContain('line-through');
});
