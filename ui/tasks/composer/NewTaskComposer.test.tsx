/*
 * Drives the form for a new task by keyboard and pointer, with the server's answers and `onSubmit`
 * replaced, and checks what is sent, what is kept and where the focus is. What somebody writes
 * outlives the form, so several tests unmount it with `cleanup`, render it again and look at what
 * came back. For the same reason the hook after each test has to do more than unmount.
 */
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { ComponentProps } from 'react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { AuthContext } from '../../core/session/context';
import { serve } from '../../core/session/fixtures';
import { keepWriting } from '../../core/session/kept';
import type { AuthContextValue } from '../../core/session/types';
import { toast } from '../../core/toast';
import { WriteOn } from '../../core/window/WriteOn';
import { taskCreated } from '../data/board/state';
import { applyChange } from '../data/board/store';
import { defaultNewTaskProject } from '../data/last-project';
import type { Task } from '../data/records';
import { NewTaskComposer } from './NewTaskComposer';

const PROJECTS = [
  { project_id: 41, project_name: 'Gauge 4 firmware', project_key: 'GF' },
  { project_id: 42, project_name: 'River board', project_key: 'RB' },
];
/**
 * The id is the length of the name: Ines is 4 in both projects and thus the same person, Tomasz is
 * 6 and Leila 5.
 */
const people = (...names: string[]) => ({
  status: true,
  data: { members: names.map((name) => ({ employee_id: name.length, name })), scope: 'project' },
});

const onClose = vi.fn();
const onSubmit = vi.fn<ComponentProps<typeof NewTaskComposer>['onSubmit']>();
/**
 * `more` is spread last, so a test can override any of the props. Without a `defaultProjectId` the
 * form starts with no project chosen, as storage is emptied between tests.
 */
const write = (more: Partial<ComponentProps<typeof NewTaskComposer>> = {}) => {
  const session = { token: '7|abc', profileData: {} } as AuthContextValue;
  render(
    <AuthContext value={session}>
      <WriteOn />
      <NewTaskComposer isOpen projects={PROJECTS} onClose={onClose} onSubmit={onSubmit} {...more} />
    </AuthContext>,
  );
  return userEvent.setup();
};
/**
 * A string has to match the whole accessible name. Buttons whose name is known only in part are
 * looked up by a pattern instead.
 */
const press = (name: string) => userEvent.click(screen.getByRole('button', { name }));

beforeEach(() => {
  serve({
    '/tasks/assignable-members?project_id=41': people('Ines', 'Tomasz'),
    '/tasks/assignable-members?project_id=42': people('Ines', 'Leila'),
  });
});
afterEach(() => {
  // The form goes first, so that it is no longer there to react to the event or to the emptied
  // storage.
  cleanup();
  fire('workspace:changed');
  localStorage.clear();
  // `onClose` and `onSubmit` are shared by all tests; calls left over would spoil counts such as
  // `toHaveBeenCalledTimes(1)`.
  vi.resetAllMocks();
  vi.unstubAllGlobals();
});

test('a task is made by keyboard alone, and once', async () => {
  // Receives the resolver of the pending promise, which keeps the creation under way until
  // `answer(12)` is called.
  let answer = (_: number) => {};
  onSubmit.mockImplementation(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  const user = write({ defaultProjectId: 41, defaultStatus: 'canceled' });
  expect(document.activeElement).toBe(screen.getByLabelText('Task title'));
  await user.keyboard('Oil the hinge{Enter}');
  expect(document.activeElement).toBe(screen.getByLabelText('Description'));
  // The second Enter arrives while the first creation is still pending and must not send the task
  // again.
  await user.keyboard('{Control>}{Enter}{Enter}{/Control}');
  expect(document.activeElement).toBe(screen.getByLabelText('Description'));
  await userEvent.click(screen.getByRole('button', { name: /Creating…/ }));
  expect(onSubmit.mock.calls).toEqual([
    [{ title: 'Oil the hinge', project_id: 41 }, 'todo', expect.anything()],
  ]);
  expect(onClose).not.toHaveBeenCalled();
  answer(12);
  await waitFor(() => expect(onClose).toHaveBeenCalledTimes(1));
  // The project of the created task is now the default for the next one.
  expect(defaultNewTaskProject(PROJECTS)).toBe(41);
});

test.each([
  ['begins the next one where the task has turned up', 'Oil the hinge', ''],
  ['goes on where more was written', 'Oil the hinge today', 'Oil the hinge today'],
])('after a lost answer and a reload the form %s', async (_, title, expected) => {
  const { write: keep, letGo } = keepWriting('new_task');
  // `sent` records an attempt whose answer never came. Task 9, with the same title, counts as its
  // result: a draft that still equals what was sent is dropped, one that has grown is kept.
  keep({ title, sent: { fields: { title: 'Oil the hinge' }, after: 8 } });
  letGo();
  // The title is checked right after rendering, so the task has to be on the board before that.
  applyChange(taskCreated({ id: 9, title: 'Oil the hinge' } as Task));
  write();
  expect(screen.getByLabelText<HTMLInputElement>('Task title').value).toBe(expected);
});

test('what is written on while the task is created goes to it, to the end of the sentence', async () => {
  const sent = serve({ '/tasks/12': { status: true } });
  // `null` means that no project is wanted. Were it left out, the form would refuse to create the
  // task until one is chosen.
  const user = write({ defaultProjectId: null });
  await user.keyboard('Oil the hinge');
  // Typing inside the mock puts the words between the sending of the task and its answer.
  onSubmit.mockImplementation(async () => {
    await user.type(screen.getByLabelText('Task title'), ' today');
    return 12;
  });
  await press('Create task');
  const title = screen.getByLabelText<HTMLInputElement>('Task title');
  await waitFor(() => expect(title.value).toBe('Oil the hinge today'));
  await user.type(title, ' and tomorrow');
  expect(onClose).not.toHaveBeenCalled();
  // The form waits for a pause in the typing before it closes, which may take longer than the one
  // second `waitFor` allows by default.
  await waitFor(() => expect(onClose).toHaveBeenCalled(), { timeout: 5000 });
  const saved = () => sent.filter(({ method }) => method === 'PUT').map(({ body }) => body);
  // Both additions arrive in a single PUT with the full title.
  await waitFor(() => expect(saved()).toEqual([{ title: 'Oil the hinge today and tomorrow' }]));
});

test('the next task is written in its own form, also by whoever begins it while the one before is created', async () => {
  // Appends the text to the focused field by a change event, since setting `value` alone would not
  // reach React's state.
  document.execCommand = (_, __, text = '') => {
    const field = document.activeElement as HTMLInputElement;
    return fireEvent.change(field, { target: { value: field.value + text } });
  };
  // `document` outlives the test, and `vi.unstubAllGlobals` knows nothing of a property assigned
  // directly.
  onTestFinished(() => void Reflect.deleteProperty(document, 'execCommand'));
  const user = write({ defaultProjectId: 41 });
  onSubmit.mockImplementation(async () => {
    // The small `c` comes while the task is being created and its text is unchanged, so it opens
    // the next form and is not typed. `Cut the` then becomes the new title.
    await user.keyboard('cCut the');
    return 12;
  });
  await user.keyboard('Oil the hinge');
  await press('Create task');
  const title = () => screen.getByLabelText<HTMLInputElement>('Task title').value;
  await waitFor(() => expect(title()).toBe('Cut the'));
  await user.keyboard(' rope');
  expect(title()).toBe('Cut the rope');
  // The answer 12 belongs to the first task and must not close the form of the second.
  expect(onClose).not.toHaveBeenCalled();
});

test('what is missing or refused is said below the form, which stays as it is', async () => {
  const user = write();
  await press('Create task');
  // The title is asked for before the project, one complaint at a time.
  expect(screen.getByRole('alert').textContent).toBe('Give the task a title.');
  expect(document.activeElement).toBe(screen.getByLabelText('Task title'));
  await user.keyboard('Oil the hinge');
  await press('Create task');
  expect(screen.getByRole('alert').textContent).toContain('Choose a project');
  await press('Project');
  await userEvent.click(screen.getByRole('option', { name: /No project/ }));
  // Without a project there is nobody to choose from, so the button is gone.
  expect(screen.queryByRole('button', { name: 'Assignee' })).toBeNull();
  // Only this one call is refused; the next falls back to the bare mock and succeeds.
  onSubmit.mockRejectedValueOnce(new Error('Not today'));
  await press('Create task');
  await waitFor(() => expect(screen.getByRole('alert').textContent).toBe('Not today'));
  expect(screen.getByLabelText<HTMLInputElement>('Task title').value).toBe('Oil the hinge');
  await press('Create task');
  expect(onSubmit).toHaveBeenLastCalledWith({ title: 'Oil the hinge' }, 'todo', expect.anything());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
});

test('only those stay assigned who belong to the project that is chosen, and it says who does not', async () => {
  const told = vi.spyOn(toast, 'warning');
  const user = write({ defaultProjectId: 41 });
  await user.keyboard('Oil the hinge');
  await press('Assignee');
  for (const name of ['Ines', 'Tomasz'])
    await userEvent.click(await screen.findByRole('option', { name: new RegExp(name) }));
  expect(screen.getByText('Only members of this project can be assigned.')).toBeTruthy();
  await user.keyboard('{Escape}');
  await press('Gauge 4 firmware');
  await userEvent.click(screen.getByRole('option', { name: /River board/ }));
  // The pattern ends at `Ines`, so it does not match while Tomasz is named after her. The wait
  // gives the members of project 42 time to load.
  await screen.findByRole('button', { name: /^\w*Ines$/ });
  const note = 'Only members of this project can be assigned.';
  expect(told.mock.calls).toEqual([['Not assigned: Tomasz', note]]);
  await press('Create task');
  // Only 4 is left, the id of Ines; 6, that of Tomasz, was dropped with the change of project.
  expect(onSubmit.mock.lastCall?.[0]).toMatchObject({ project_id: 42, member_ids: [4] });
});

test('closing asks before it loses words', async () => {
  const user = write();
  // A single letter is enough to be asked about.
  await user.type(screen.getByLabelText('Task title'), 'O');
  await user.keyboard('{Escape}');
  await press('Cancel');
  expect(onClose).not.toHaveBeenCalled();
  // It was pressed beside by accident, in the middle of a word.
  const beside = screen.getByRole('dialog').parentElement as HTMLElement;
  await user.pointer({ keys: '[MouseLeft]', target: beside, coords: { clientX: 9 } });
  await press('Cancel');
  // Nothing is clicked in between, so `Oil` proves that focus and caret returned to the title
  // after the question.
  await user.keyboard('il');
  expect(screen.getByLabelText<HTMLInputElement>('Task title').value).toBe('Oil');
  await user.keyboard('{Escape}');
  await press('Discard');
  await waitFor(() => expect(onClose).toHaveBeenCalledTimes(1));
  // The form is still there because `onClose` is a mock and `isOpen` stays true. Once the title is
  // empty, Escape closes without a question.
  await user.clear(screen.getByLabelText('Task title'));
  await user.keyboard('{Escape}');
  await waitFor(() => expect(onClose).toHaveBeenCalledTimes(2));
});

test('a task that was being written opens again as it was left, until it is created or discarded', async () => {
  const title = () => screen.getByLabelText<HTMLInputElement>('Task title').value;
  const user = write({ defaultProjectId: 41 });
  await user.keyboard('Oil the hinge');
  cleanup();
  // The kept draft wins over the new defaults: project 41 is shown although 42 was passed.
  write({ defaultProjectId: 42, defaultPriority: 'high' });
  expect(title()).toBe('Oil the hinge');
  expect(screen.getByRole('button', { name: 'Gauge 4 firmware' })).toBeTruthy();
  await press('Create task');
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  cleanup();
  write();
  expect(title()).toBe('');
  await user.keyboard('Paint{Escape}');
  await press('Discard');
  cleanup();
  write();
  expect(title()).toBe('');
});

test('a form that opens before the last task is created begins anew, and has it again where it was refused', async () => {
  vi.spyOn(toast, 'error').mockImplementation(() => {});
  let refuse = (_: Error) => {};
  onSubmit.mockImplementation(
    () =>
      new Promise((_, reject) => {
        refuse = reject;
      }),
  );
  const title = () => screen.getByLabelText<HTMLInputElement>('Task title').value;
  const user = write({ defaultProjectId: 41 });
  await user.keyboard('Oil the hinge{Control>}{Enter}{/Control}');
  // The form is unmounted while its task is still being created, so the refusal below finds no
  // form open.
  cleanup();
  write();
  expect(title()).toBe('');
  await user.keyboard('Paint the gate');
  cleanup();
  refuse(new Error('No'));
  await waitFor(() => expect(toast.error).toHaveBeenCalled());
  write();
  // Two texts are waiting by now, and the refused task comes back before `Paint the gate`.
  expect(title()).toBe('Oil the hinge');
});

test('whoever chooses a value in the middle of a text writes on in it', async () => {
  const user = write();
  await user.keyboard('Oil the');
  await press('Project');
  await user.click(await screen.findByText('River board'));
  // The title is not clicked again, so the picker has to give back both the focus and the place in
  // the text.
  await user.keyboard(' hinge');
  expect(screen.getByLabelText<HTMLInputElement>('Task title').value).toBe('Oil the hinge');
});

// The empty case shows that the field itself is remembered, even where nothing was written in it.
test.each(['Before the winter', ''])(
  'whoever was led away from the description goes on at the end of "%s"',
  async (written) => {
    const user = write({ defaultProjectId: 41 });
    // Enter in the title leads to the description, where the rest is typed.
    await user.keyboard(`Oil the hinge{Enter}${written}`);
    cleanup();
    const again = write({ defaultProjectId: 41 });
    const description = screen.getByLabelText('Description');
    expect(document.activeElement).toBe(description);
    await again.keyboard(' comes');
    expect(description.textContent).toBe(`${written} comes`);
  },
);

test('whoever was writing a piece of code goes on there, whatever stands beside it by now', async () => {
  const { write: keep, letGo } = keepWriting('new_task');
  // The fences make the middle line a block of code in the description.
  keep({ title: 'Oil the hinge', description: '```\nturn(1)\n```' });
  letGo();
  const user = write();
  // This text shows up beside the code only after a while; the click waits for it, whereas the
  // second form is checked at once.
  await screen.findByText('Auto detect');
  await user.click(screen.getByText('turn(1)'));
  cleanup();
  write();
  expect(document.activeElement).toBe(screen.getByLabelText('Description'));
});
