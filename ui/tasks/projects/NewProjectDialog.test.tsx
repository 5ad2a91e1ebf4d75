/*
 * Drives the new project dialog as a user would, by keyboard and mouse, against answers given by
 * serve. The tests follow a draft through lost, refused and late answers, and check that one
 * project comes out of it and that the form closes or stays as it should. They also cover where
 * the focus goes between fields. Each test renders its own dialog, and afterEach clears what it
 * left behind.
 */
import { act, cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { Refused, serve } from '../../core/session/fixtures';
import { keepWriting } from '../../core/session/kept';
import { toast } from '../../core/toast';
import { WriteOn } from '../../core/window/WriteOn';
import { loadMyProjects } from '../data/project-lists';
import { NewProjectDialog } from './NewProjectDialog';

afterEach(() => {
  cleanup();
  fire('workspace:changed');
  localStorage.clear();
  // Undoes the spies on console.error and toast.success, which the tests leave in place.
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

// Both cases run the same steps; they differ in whether the second try comes from the mounted form
// or from one opened after it was unmounted.
test.each(['in the same form', 'in the next one'])(
  'a project whose answer was lost is made once %s, with what was changed since, and leaves others alone',
  async (where) => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const project_name = 'Mobile app redesign';
    // Project 12 bears the same name from the start, so a match by name alone could pick the wrong
    // one.
    const mine = [{ project_id: 12, project_name }];
    const sent = serve({
      '/projects/create': () => {
        // Added before the throw: the project exists on the server although the form sees a
        // failure.
        mine.push({ project_id: 48, project_name });
        throw new TypeError('The connection was cut');
      },
      '/projects/mine': { status: true, data: mine },
      '/projects/48': { status: true, data: { project_id: 48 } },
    });
    const onCreated = vi.fn();
    const open = () => render(<NewProjectDialog open onClose={() => {}} onCreated={onCreated} />);
    const { unmount } = open();
    // No field is clicked first, so this also relies on the name having the focus on opening.
    await userEvent.keyboard('Mobile app redesign{Control>}{Enter}{/Control}');
    await screen.findByRole('alert');
    if (where === 'in the next one') {
      // The next form can know of the first try only through what was kept of the draft.
      unmount();
      open();
    }
    await userEvent.type(screen.getByLabelText('Project name'), ' 2');
    await userEvent.click(screen.getByRole('button', { name: 'Create project' }));
    await waitFor(() => expect(onCreated).toHaveBeenCalledWith(48));
    const changes = sent.filter(({ method }) => method !== 'GET');
    // One POST in all: the second try changes project 48 with a PUT and does not create another.
    expect(changes.map(({ method }) => method)).toEqual(['POST', 'PUT']);
    expect(changes[1]?.body).toMatchObject({ project_name: 'Mobile app redesign 2', summary: null });
  },
);

test('a project that has turned up after a lost answer and a reload is not offered again', async () => {
  serve({ '/projects/mine': { status: true, data: [{ project_id: 48, project_name: 'River board' }] } });
  const { write, letGo } = keepWriting('new_project');
  // Puts in place what a form leaves behind after a lost answer: the draft, the fields it sent and
  // the ids known before. Project 48 is not among those ids, so it counts as the one that was
  // made.
  write({ name: 'River board', sent: { fields: { project_name: 'River board' }, before: [12] } });
  letGo();
  // The list has to be there before the form renders, for the form judges the kept draft by it.
  await loadMyProjects();
  render(<NewProjectDialog open onClose={() => {}} onCreated={() => {}} />);
  expect(screen.getByLabelText<HTMLInputElement>('Project name').value).toBe('');
});

test('Enter leads from the name over the summary to the description', async () => {
  serve({});
  render(<NewProjectDialog open onClose={() => {}} onCreated={() => {}} />);
  // Nothing is clicked between the fields; the second text reaches the summary only if Enter has
  // moved the focus.
  await userEvent.keyboard('River board{Enter}Twelve sites{Enter}');
  expect(screen.getByLabelText<HTMLInputElement>('Summary').value).toBe('Twelve sites');
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'Description' }));
});

test('whoever looks at the icons in the middle of the name writes on in it', async () => {
  serve({});
  render(
    <>
      <WriteOn />
      <NewProjectDialog open onClose={() => {}} onCreated={() => {}} />
    </>,
  );
  await userEvent.keyboard('River');
  // The click takes the focus off the name, and the next letters must still end up there.
  await userEvent.click(screen.getByRole('button', { name: 'Choose icon' }));
  await userEvent.keyboard(' board');
  expect(screen.getByLabelText<HTMLInputElement>('Project name').value).toBe('River board');
});

test('a refused project stays to be tried again, and a new one is opened', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const told = vi.spyOn(toast, 'success').mockImplementation(() => {});
  // A mock of its own, so that the same route can refuse the first try and accept the second.
  const create = vi.fn(
    () => new Refused(200, { status: false, message: 'The key has already been taken.' }) as unknown,
  );
  const sent = serve({ '/projects/create': create });
  const onClose = vi.fn();
  const onCreated = vi.fn();
  render(<NewProjectDialog open onClose={onClose} onCreated={onCreated} />);
  await userEvent.keyboard('Mobile app redesign');
  // The key is suggested from the name: the initials of Mobile app redesign give MAR.
  expect(screen.getByRole('button', { name: 'MAR' })).toBeTruthy();
  await userEvent.keyboard('{Control>}{Enter}{/Control}');
  expect((await screen.findByRole('alert')).textContent).toBe('The key has already been taken.');
  // After a refusal the form has neither closed nor announced a project.
  expect([onClose, told].some((one) => one.mock.calls.length > 0)).toBe(false);

  create.mockReturnValue({ status: true, data: { project_id: 48, project_key: 'MOB' } });
  await userEvent.click(screen.getByRole('button', { name: 'MAR' }));
  await userEvent.clear(screen.getByRole('textbox', { name: 'Project key' }));
  // Small letters and the hyphen do not survive: m-ob is sent as MOB.
  await userEvent.keyboard('m-ob');
  await userEvent.click(screen.getByRole('button', { name: 'Create project' }));
  await waitFor(() => expect(onCreated).toHaveBeenCalledWith(48));
  expect(sent.at(-1)?.body).toMatchObject({ project_name: 'Mobile app redesign', key: 'MOB' });
  expect(told).toHaveBeenCalledWith('Project created', 'MOB · Mobile app redesign');
  expect(onClose).toHaveBeenCalledTimes(1);
});

test('whoever has closed the form before the answer stays where they are', async () => {
  const told = vi.spyOn(toast, 'success').mockImplementation(() => {});
  // Stands in until the promise below is built, which sets the real resolver at once. The test can
  // then answer at a moment of its choosing.
  let answer = (_: object) => {};
  const creation = new Promise((resolve) => {
    answer = resolve;
  });
  const sent = serve({ '/projects/create': () => creation });
  const onCreated = vi.fn();
  const { unmount } = render(<NewProjectDialog open onClose={() => {}} onCreated={onCreated} />);
  await userEvent.keyboard('River board{Control>}{Enter}{/Control}');
  // The request must be under way before the form goes, or there would be no late answer to test.
  await waitFor(() => expect(sent.at(-1)?.path).toBe('/projects/create'));
  unmount();
  answer({ status: true, data: { project_id: 48 } });
  await waitFor(() => expect(told).toHaveBeenCalled());
  // Lets work still pending after the toast run out, so that a wrong call of onCreated would have
  // happened by the next line.
  await act(async () => {});
  expect(onCreated).not.toHaveBeenCalled();
});
