/*
 * Runs the task page in a simulated browser and checks above all that no written word is lost,
 * overwritten or saved to the wrong task. Most tests render the page through one helper, write by
 * keyboard or through the editor's commands, and then compare the fields, the focus and the
 * requests recorded by serve. A changed task prop stands for news from the store, such as a
 * colleague's edit. Others cover closing, deletion, the permission table and where a key leads
 * after a pause.
 */
import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { Editor } from '@tiptap/react';
import { afterEach, expect, it, vi } from 'vitest';
import { fire } from '../../core/events';
import type { AuthContextValue } from '../../core/session';
import { AuthContext } from '../../core/session/context';
import { serve, signedIn } from '../../core/session/fixtures';
import { toast } from '../../core/toast';
import { WriteOn } from '../../core/window/WriteOn';
import type { Task, TaskMembers } from '../data/records';
import { isPersonal, permissionsOf } from './permissions';
import { TaskDetailPage } from './TaskDetailPage';

// The tests share the ids 1 and 2, and unfinished titles are kept in localStorage under a key for
// them: without the clearing, one test would find the words of another. Restoring the mocks also
// gives back the real clock to tests after those that move Date.now.
afterEach(() => {
  fire('workspace:changed');
  localStorage.clear();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/**
 * The starting texts to which the expectations add: "Gauge" becomes "Gauge 4", "Cold" becomes
 * "Very Cold".
 */
const gauge: Task = {
  id: 1,
  title: 'Gauge',
  description: 'Cold',
  can_edit: true,
  project_name: 'River board',
};
const weir: Task = { id: 2, title: 'Weir', description: 'Wet', can_edit: true };

/**
 * Gives the same tree each time, so that rerender updates the mounted page, as the store would,
 * instead of building a second one.
 */
const page = (task: Task, onClose = () => {}) => (
  <AuthContext value={signedIn(1) as AuthContextValue}>
    <TaskDetailPage task={task} onClose={onClose} />
  </AuthContext>
);

// Nothing leaves the fields by hand here: turning to the other task takes the first page down, and
// that alone has to send both texts.
it('saves what is being written to its own task when another one opens', async () => {
  const sent = serve({});
  const { rerender } = render(page(gauge));
  await userEvent.click(screen.getByLabelText('Title'));
  await userEvent.keyboard(' 4');
  // The editor is reached through its DOM element. Position 1 is the first place inside the first
  // paragraph, so "Cold" becomes "Very Cold".
  const { editor } = screen.getByRole('textbox', { name: 'Description' }) as HTMLElement & { editor: Editor };
  act(() => void editor.commands.insertContentAt(1, 'Very '));
  rerender(page(weir));
  expect(screen.getByLabelText<HTMLTextAreaElement>('Title').value).toBe('Weir');
  expect(screen.getByRole('textbox', { name: 'Description' }).textContent).toBe('Wet');
  const saved = () => sent.filter(({ method }) => method === 'PUT').map(({ path, body }) => [path, body]);
  await waitFor(() => expect(saved()).toHaveLength(2));
  // Title and description go out as two requests, in whatever order; what counts is that both name
  // task 1, though task 2 is on the screen.
  expect(saved()).toEqual(
    expect.arrayContaining([
      ['/tasks/1', { title: 'Gauge 4' }],
      ['/tasks/1', { description: 'Very Cold' }],
    ]),
  );
});

it('keeps a title with every letter, until it is given up', async () => {
  serve({});
  // Joins keys and values, so an empty result means that the whole entry is gone, not only that
  // its text is blank.
  const kept = () =>
    Object.entries(localStorage)
      .filter(([key]) => key.includes('task_title'))
      .flat()
      .join();
  render(page(gauge));
  await userEvent.click(screen.getByLabelText('Title'));
  await userEvent.keyboard(' in the we');
  expect(kept()).toContain('Gauge in the we');
  await userEvent.keyboard('{Escape}');
  expect([kept(), screen.getByLabelText<HTMLTextAreaElement>('Title').value]).toEqual(['', 'Gauge']);
});

// The title is saved without its last blank, as "Gauge in", and comes back so from the store. The
// field must keep its own "Gauge in " all the same, or the next word would make "Gauge inwinter".
it('goes on with the title after a look elsewhere, with the blank between its words', async () => {
  const sent = serve({});
  const { rerender } = render(page(gauge));
  const title = screen.getByLabelText<HTMLTextAreaElement>('Title');
  await userEvent.click(title);
  await userEvent.keyboard(' in ');
  // Any press elsewhere would do; it takes the focus from the title, which sends it.
  await userEvent.click(screen.getByTitle('Copy link'));
  await waitFor(() =>
    expect(sent.find(({ method }) => method === 'PUT')?.body).toEqual({ title: 'Gauge in' }),
  );
  rerender(page({ ...gauge, title: 'Gauge in' }));
  act(() => title.focus());
  await userEvent.keyboard('winter');
  expect(title.value).toBe('Gauge in winter');
});

// The same blank as above, but the page is taken down in between: the field is a new one and gets
// only "Weir in" from its task, so the blank has to outlive the page.
it('goes on after the blank in the title when the task opens again', async () => {
  const sent = serve({});
  const { unmount } = render(page(weir));
  await userEvent.click(screen.getByLabelText('Title'));
  await userEvent.keyboard(' in ');
  unmount();
  await waitFor(() => expect(sent.map(({ body }) => body)).toContainEqual({ title: 'Weir in' }));
  render(page({ ...weir, title: 'Weir in' }));
  await userEvent.click(screen.getByLabelText('Title'));
  await userEvent.keyboard('winter');
  expect(screen.getByLabelText<HTMLTextAreaElement>('Title').value).toBe('Weir in winter');
});

it('goes on in the title behind a line that is pasted in its middle', async () => {
  serve({});
  render(page({ ...gauge, title: 'Gauge in winter' }));
  const title = screen.getByLabelText<HTMLTextAreaElement>('Title');
  await userEvent.click(title);
  // Place 9 lies just behind "Gauge in ", before the "w". The pasted line break must turn into a
  // blank and the caret must stand behind it, so that "cold " lands between "the" and "winter".
  title.setSelectionRange(9, 9);
  await userEvent.paste('the\n');
  await userEvent.keyboard('cold ');
  expect(title.value).toBe('Gauge in the cold winter');
});

it('leads from the title on to the description, so that no letter after Enter is lost', async () => {
  serve({});
  render(page(gauge));
  await userEvent.click(screen.getByLabelText('Title'));
  await userEvent.keyboard('{Enter}');
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'Description' }));
});

it('leads back into the description after a look at the properties in the middle of it', async () => {
  serve({});
  render(page(gauge));
  const field = screen.getByRole('textbox', { name: 'Description' });
  act(() => field.focus());
  await userEvent.click(screen.getByTitle('Show all details'));
  // Waits until the focus has really moved into the panel; otherwise the last check could pass
  // without its ever having left the description.
  await waitFor(() => expect(screen.getByRole('dialog').contains(document.activeElement)).toBe(true));
  await userEvent.keyboard('{Escape}');
  await waitFor(() => expect(document.activeElement).toBe(field));
});

it('deletes nothing by the blank of a sentence that goes on beside the question', async () => {
  const sent = serve({});
  render(
    <>
      <WriteOn />
      {page(gauge)}
    </>,
  );
  const title = screen.getByLabelText('Title');
  await userEvent.click(title);
  await userEvent.keyboard(' in');
  await userEvent.click(screen.getByTitle('Delete task'));
  await waitFor(() => expect(screen.getByRole('dialog').contains(document.activeElement)).toBe(true));
  // With the focus in the dialog a blank could press its button. It has to lead back to the title
  // instead, and no DELETE may go out.
  await userEvent.keyboard(' ');
  expect(document.activeElement).toBe(title);
  expect(sent.filter(({ method }) => method === 'DELETE')).toEqual([]);
});

// The second column is the task shown while the deletion is still under way, undefined for a page
// that is gone by then; the third is how often onClose may be called.
it.each([
  ['closes once its task is deleted', gauge, 1],
  ['closes also where an event has told of the deletion before', undefined, 1],
  ['stays open for a task that was turned to while another one is deleted', weir, 0],
])('%s', async (_, shown, closed) => {
  const told = vi.spyOn(toast, 'undo').mockImplementation(() => {});
  let answer = (_: object) => {};
  // Held open until answer is called, so that the page can change between the confirmation and the
  // reply.
  const deletion = new Promise((resolve) => {
    answer = resolve;
  });
  serve({ '/tasks/1': () => deletion });
  const onClose = vi.fn();
  const { rerender } = render(page(gauge, onClose));
  await userEvent.click(screen.getByTitle('Delete task'));
  await userEvent.click(within(screen.getByRole('dialog')).getByRole('button'));
  rerender(shown ? page(shown, onClose) : <main />);
  answer({ status: true });
  // The toast comes only after the reply. Without waiting for it, the row that expects no call
  // would pass before anything could have happened.
  await waitFor(() => expect(told).toHaveBeenCalled());
  expect(onClose).toHaveBeenCalledTimes(closed);
});

// The colleague's text arrives while the field has the focus, so it still shows "Cold" and grows
// to "Very Cold". On leaving, the two versions conflict: the note appears, the own words stay, and
// nothing is sent.
it('writes over nothing that came while somebody stood in the description', async () => {
  const theirs = { ...gauge, description: 'Cold and dry' };
  const sent = serve({ '/tasks/1': { status: true, data: theirs } });
  const { rerender } = render(page(gauge));
  const field = screen.getByRole('textbox', { name: 'Description' }) as HTMLElement & { editor: Editor };
  await userEvent.click(field);
  // The server already answers with the same text, so the store and a fresh look at the task
  // agree.
  rerender(page(theirs));
  act(() => void field.editor.commands.insertContentAt(1, 'Very '));
  act(() => field.blur());
  await screen.findByText(/Somebody else has changed this/);
  expect(field.textContent).toBe('Very Cold');
  expect(sent.some(({ method }) => method === 'PUT')).toBe(false);
});

it('saves what is added to a colleague’s description by somebody who has taken back their own before', async () => {
  const theirs = { ...gauge, description: 'Cold and dry' };
  const sent = serve({ '/tasks/1': { status: true, data: theirs } });
  const { rerender } = render(page(gauge));
  const field = screen.getByRole('textbox', { name: 'Description' }) as HTMLElement & { editor: Editor };
  const { editor } = field;
  await userEvent.click(field);
  // Writes one letter and takes it back, so the text equals its beginning. It must then count as
  // untouched and make way for the colleague's version, to which "Very " is added without a
  // conflict.
  act(() => void editor.commands.insertContentAt(1, 'x'));
  act(() => void editor.commands.deleteRange({ from: 1, to: 2 }));
  act(() => field.blur());
  rerender(page(theirs));
  act(() => field.focus());
  act(() => void editor.commands.insertContentAt(1, 'Very '));
  act(() => field.blur());
  await waitFor(() =>
    expect(sent.map(({ body }) => body)).toContainEqual({ description: 'Very Cold and dry' }),
  );
});

// Without typing, the colleague's title replaces the one in the field; after " 4" the own "Gauge
// 4" stays and the note tells of the other. Neither case may send a PUT.
it.each([
  ['leaves it', '', 0],
  ['sees both where they have written as well', ' 4', 1],
])('whoever has the title open while a colleague changes it %s', async (_, typed, notes) => {
  const theirs = { ...gauge, title: 'River gauge' };
  const sent = serve({ '/tasks/1': { status: true, data: theirs } });
  const { rerender } = render(page(gauge));
  await userEvent.click(screen.getByLabelText('Title'));
  // The End key stands in for writing nothing: it is pressed in the field but changes no letter.
  await userEvent.keyboard(typed || '{End}');
  rerender(page(theirs));
  await userEvent.keyboard('{Enter}');
  await screen.findByDisplayValue(typed ? 'Gauge 4' : 'River gauge');
  if (notes) await screen.findByText(/Somebody else has changed this meanwhile/);
  expect(sent.filter(({ method }) => method === 'PUT')).toEqual([]);
});

// The first Escape leaves the title, the second the description; only the third, pressed outside
// any text, closes the page.
it('closes with Escape, but not while somebody writes', async () => {
  serve({});
  const onClose = vi.fn();
  render(page(gauge, onClose));
  await userEvent.click(screen.getByLabelText('Title'));
  await userEvent.keyboard('{Escape}');
  act(() => screen.getByRole('textbox', { name: 'Description' }).focus());
  await userEvent.keyboard('{Escape}');
  expect(onClose).not.toHaveBeenCalled();
  await userEvent.keyboard('{Escape}');
  expect(onClose).toHaveBeenCalledTimes(1);
});

// Each row gives the case, the task's fields, what else is known, and the permissions expected.
// The fourth shows that the members' answer outweighs the task: its can_manage_members is false,
// so "assign" is missing although the task says true.
it.each<[string, Partial<Task>, { members?: TaskMembers; canEdit?: boolean }, string]>([
  ['the task says so', { can_edit: false, is_creator: true }, { canEdit: true }, ''],
  ['the task leaves it open', {}, {}, 'changeStatus'],
  ['it is their own', { employee_id: 3 }, {}, 'edit assign remove changeStatus'],
  ['they may not delete it', { is_admin: true, can_delete: false }, {}, 'edit assign changeStatus'],
  [
    'the members are known',
    { can_edit: true, can_manage_members: true },
    { members: { members: [], assignable_members: [], can_manage_members: false } },
    'edit remove changeStatus',
  ],
  [
    'it is personal',
    { project_id: undefined, project_name: undefined },
    { canEdit: true },
    'edit remove changeStatus',
  ],
])('an employee may do what they may when %s', (_, fields, known, expected) => {
  // The fields are spread last, so an explicit undefined takes away the project_id of 1 and makes
  // the task personal.
  const task = { id: 1, project_id: 1, ...fields };
  const can = Object.entries(permissionsOf(task, { employee: 3, ...known }));
  // Lists the allowed names in the order in which permissionsOf returns them; an expected string
  // has to keep to that order.
  expect(can.flatMap(([name, isAllowed]) => (isAllowed ? name : [])).join(' ')).toBe(expected);
  expect(isPersonal(task)).toBe(task.project_id === undefined);
});

// After 4 minutes a letter leads back into the description; after 40 the focus stays on the
// article, which bears the task's title "Gauge" as its label.
it.each([
  ['goes on with it', 4, 'Description'],
  ['changes nothing by a key', 40, 'Gauge'],
])('whoever was called away from a description %s after %i minutes', async (_, minutes, focused) => {
  serve({});
  const description = () =>
    screen.getByRole('textbox', { name: 'Description' }) as HTMLElement & { editor: Editor };
  const { unmount } = render(page(gauge));
  act(() => description().focus());
  const { editor } = description();
  // The size of the document less one is the end of the last paragraph: "Cold" has size 6, so
  // place 5 lies behind the "d". It is read anew for each piece, as the first has moved it.
  for (const written of [' in March', ' '])
    act(() => void editor.commands.insertContentAt(editor.state.doc.content.size - 1, written));
  unmount();
  // Moves the clock only after the page is gone, so that the writing bears the earlier time and
  // the new page the later one.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + minutes * 60_000);
  render(
    <>
      <WriteOn />
      {page({ ...gauge, description: 'Cold in March' })}
    </>,
  );
  screen.getByRole('article').focus();
  await userEvent.keyboard('a');
  expect(document.activeElement?.getAttribute('aria-label')).toBe(focused);
});

// Whoever has ended the writing by Escape is not led back even at once; after a press beside the
// field the key comes 40 minutes later. Each time the focus has to stay on the body.
it.each([
  ['Title', 'Escape', 0],
  ['Description', 'Escape', 0],
  ['Description', 'a press beside it', 40],
])('changes no %s by a key that is pressed after %s and %i minutes', async (name, end, minutes) => {
  serve({});
  render(
    <>
      <WriteOn />
      {page(gauge)}
    </>,
  );
  // Focuses the title first in every case, so the description is tested as the later of two fields
  // visited.
  act(() => screen.getByLabelText('Title').focus());
  const field = screen.getByRole('textbox', { name });
  act(() => field.focus());
  fireEvent.click(field);
  if (end === 'Escape') await userEvent.keyboard('{Escape}');
  else await userEvent.click(document.body);
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + minutes * 60_000);
  await userEvent.keyboard('c');
  expect(document.activeElement).toBe(document.body);
});
