/*
 * Renders the panel alone and drives it as a user would, to check that half-written text and its
 * focus come back, and that a plain description is sent as equivalent Markdown.
 */
import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, onTestFinished, test, vi } from 'vitest';
import { serve } from '../../core/session/fixtures';
import { NewProjectPanel } from './NewProjectPanel';

test('whoever comes back to a half-written project goes on in the field that they were writing in', async () => {
  const panel = (
    <NewProjectPanel isAsked onClose={() => {}} onCreated={() => {}} onWrite={() => {}} notice={false} />
  );
  const { unmount } = render(panel);
  await userEvent.type(screen.getByLabelText(/^Project Name/), 'Boathouse');
  await userEvent.type(screen.getByLabelText('Description'), 'Look under the');
  // Leaves without Cancel, so the text stays kept.
  unmount();
  render(panel);
  // Typed without a click first, so it lands in the description only if the panel put the focus
  // there, past the name's `autoFocus`.
  await userEvent.keyboard(' chains');
  expect(screen.getByLabelText('Description')).toHaveProperty('value', 'Look under the chains');
  // Cancel forgets the text, which the next test would otherwise start with.
  await userEvent.click(screen.getByRole('button', { name: 'Cancel' }));
  cleanup();
});

test('a project has the lines of its description, which nothing formats here', async () => {
  onTestFinished(() => void vi.unstubAllGlobals());
  const sent = serve({
    '/projects/mine': { status: true, data: [] },
    '/projects/create': { status: true, data: { project_id: 9 } },
  });
  const onCreated = vi.fn();
  render(
    <NewProjectPanel isAsked onClose={() => {}} onCreated={onCreated} onWrite={() => {}} notice={false} />,
  );
  await userEvent.type(screen.getByLabelText(/^Project Name/), 'Reports');
  await userEvent.type(screen.getByLabelText('Description'), '- river board\nDeadline: 28/1\nPrice: 3*2');
  await userEvent.click(screen.getByRole('button', { name: 'Create Project' }));
  await waitFor(() => expect(onCreated).toHaveBeenCalled());
  // A blank line ends the list, two spaces keep a line break, and the backslash keeps the asterisk
  // literal.
  expect(sent.at(-1)?.body).toMatchObject({
    description: '- river board\n\nDeadline: 28/1  \nPrice: 3\\*2',
  });
});
