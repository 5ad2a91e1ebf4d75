/*
 * Drives the whole project page against a fake server and checks both what is shown and what is
 * sent. `open` sets up the answers and renders project 41; a test may then call `serve` again to
 * change how the server behaves from there on. The requests end up in the shared `sent`, which
 * `changes` reduces to those that alter something. Several tests compare that list as a whole, so
 * one request too many fails them as surely as a missing one.
 */
import { act, cleanup, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { Editor } from '@tiptap/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { Refused, type SentRequest, serve } from '../../core/session/fixtures';
import { toast } from '../../core/toast';
import type { Project } from '../data/records';
import { ProjectPage } from './ProjectPage';

const OWEN = { employee_id: 103, name: 'Owen Treharne' };
const project: Partial<Project> = {
  project_id: 41,
  project_name: 'Gauge',
  project_key: 'GF',
  summary: 'Reports by radio',
  status_key: 'in_progress',
  members: [{ employee_id: 101, name: 'Ines Halvorsen' }],
  created_by: { id: 101, name: 'Ines Halvorsen' },
  created_at: '2026-03-12 08:00:00',
  can_manage: true,
};

/**
 * Replaced with each call of `serve`, so `changes` counts from the latest call and not from the
 * start of the test.
 */
let sent: SentRequest[];
const changes = () =>
  sent.filter(({ method }) => method !== 'GET').map(({ method, path, body }) => [method, path, body]);

/**
 * With `refused` the project itself is answered by an error and no name field will appear, so such
 * a test has to wait for its own text. Otherwise this returns once the page has loaded.
 */
async function open(more: Partial<Project> = {}, refused?: Refused) {
  const stored = { status: true, data: { ...project, ...more } };
  sent = serve({
    '/projects/41': refused ?? stored,
    '/company-employees': { success: true, data: [{ id: 103, name: 'Owen Treharne' }] },
    '/projects/41/members': stored,
  });
  render(<ProjectPage project={41} onOpenTasks={() => {}} onCreateTask={() => {}} />);
  if (!refused) await screen.findByLabelText('Project name');
}

// Some tests provoke failures on purpose. The spy on the toast also lets a test read the message
// that was shown.
beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(toast, 'error').mockImplementation(() => {});
});
afterEach(() => {
  // Comes first because unmounting can still send what is being typed, which should happen while
  // the fake server is in place.
  cleanup();
  fire('workspace:changed');
  localStorage.clear();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const line = (name: string) => screen.getByLabelText<HTMLInputElement>(name);

test('a name or summary is saved on leaving it, when there is something to save', async () => {
  await open();
  // Escape gives up the added " 4". Emptying the name and leaving it brings back the old one,
  // since a name is required.
  await userEvent.type(line('Project name'), ' 4{Escape}');
  await userEvent.clear(line('Project name'));
  await userEvent.tab();
  expect(line('Project name').value).toBe('Gauge');
  // A space at the end is no change worth saving, so up to here nothing may have been sent.
  await userEvent.type(line('Summary'), ' {Enter}');
  expect(changes()).toEqual([]);
  await userEvent.clear(line('Summary'));
  await userEvent.tab();
  // An emptied summary is sent as null, not as an empty text.
  await waitFor(() => expect(changes()).toEqual([['PUT', '/projects/41', { summary: null }]]));
});

test('Enter and Tab lead from the name over the summary to the description, so that no letter after it is lost', async () => {
  await open();
  // One run of keys across two fields: the first Enter moves to the summary, where the words are
  // added at the end, and the second moves on to the description. The single request proves that
  // the unchanged name was not sent along.
  await userEvent.type(line('Project name'), '{Enter} from twelve sites{Enter}');
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'Description' }));
  await waitFor(() =>
    expect(changes()).toEqual([['PUT', '/projects/41', { summary: 'Reports by radio from twelve sites' }]]),
  );
  await userEvent.click(line('Project name'));
  await userEvent.tab();
  expect(document.activeElement).toBe(line('Summary'));
  await userEvent.tab();
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'Description' }));
});

test('what is being typed is saved when the page goes', async () => {
  await open();
  await userEvent.type(line('Project name'), ' 4');
  // Unmounts without leaving the field first, so no blur from the user can be what triggers the
  // saving.
  cleanup();
  await waitFor(() => expect(changes()).toEqual([['PUT', '/projects/41', { project_name: 'Gauge 4' }]]));
});

test('a new member shows at once, and goes when the server refuses', async () => {
  await open();
  // Filled in once the request arrives. The answer is held back until then, which gives the test
  // time to see the new member before the server has spoken.
  let refuse = (_: Refused) => {};
  sent = serve({
    '/company-employees': { success: true, data: [{ id: 103, name: 'Owen Treharne' }] },
    '/projects/41/members': () =>
      new Promise((resolve) => {
        refuse = resolve;
      }),
  });
  await userEvent.click(screen.getByRole('button', { name: 'Add' }));
  await userEvent.click(await screen.findByRole('option', { name: /Owen/ }));
  await userEvent.keyboard('{Escape}');
  // Counts the rows of the first list on the page, which is that of the members once Escape has
  // closed the picker.
  const members = () =>
    within(screen.getAllByRole('list')[0] as HTMLElement).queryAllByRole('listitem').length;
  // Ines was there already and Owen is added while his request is still open: two. The refusal
  // then brings it back to one.
  expect(members()).toBe(2);
  refuse(new Refused(422, { message: 'Owen has left.' }));
  await waitFor(() => expect(members()).toBe(1));
  expect(toast.error).toHaveBeenCalledWith("Couldn't add member", 'Owen has left.');
});

test('who may not manage a project reads it, and an archived one keeps its status', async () => {
  await open({ can_manage: false, status_key: 'archived', lead: OWEN });
  expect(line('Project name').readOnly).toBe(true);
  // Status, lead and key remain visible as pills but can't be pressed.
  for (const name of ['Archived', 'Owen Treharne', 'GF'])
    expect(screen.getByRole<HTMLButtonElement>('button', { name: new RegExp(name) }).disabled, name).toBe(
      true,
    );
  expect(screen.queryByRole('button', { name: /More actions|Add|Remove/ })).toBeNull();
  expect(screen.getByText(/Only project members can change/)).toBeTruthy();
});

test('who is no member is told so', async () => {
  // The page recognises this case by the words "not a member" in the message and offers the way
  // back.
  await open({}, new Refused(403, { message: 'You are not a member of this project.' }));
  expect(await screen.findByText("You're not in this project")).toBeTruthy();
  expect(screen.getByRole('button', { name: 'Back to my tasks' })).toBeTruthy();
});

test('a project that could not be loaded is asked for again', async () => {
  await open({}, new Refused(500, { message: 'Not now' }));
  expect(await screen.findByText("Couldn't open this project")).toBeTruthy();
  sent = serve({ '/projects/41': { status: true, data: project } });
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }));
  expect(await screen.findByLabelText('Project name')).toBeTruthy();
});

test('a refused description stays to be sent again', async () => {
  await open();
  let answer: unknown = new Refused(500, { message: 'Not now' });
  const stored = { status: true, data: project };
  // Reading and saving use the same path, so the method of the latest request tells them apart.
  // `answer` is looked up at the time of the call, which lets the test turn the refusal into a
  // success further down.
  sent = serve({ '/projects/41': () => (sent.at(-1)?.method === 'PUT' ? answer : stored) });
  const text = screen.getByLabelText<HTMLElement & { editor: Editor }>('Description');
  act(() => text.focus());
  act(() => void text.editor.commands.insertContent('Twelve sites'));
  act(() => text.blur());
  expect(await screen.findByText(/This text isn't saved/)).toBeTruthy();
  expect(screen.getByLabelText('Description').textContent).toBe('Twelve sites');
  answer = { status: true, data: { ...project, description: 'Twelve sites' } };
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }));
  await waitFor(() => expect(screen.queryByText(/This text isn't saved/)).toBeNull());
  // The refused attempt and the repeated one.
  expect(changes()).toHaveLength(2);
});

test('a description that is too long is there again for whoever leaves the page, to be shortened', async () => {
  await open({ description: 'Twelve sites' });
  const description = () => screen.getByLabelText<HTMLElement & { editor: Editor }>('Description');
  const write = (change: (editor: Editor) => unknown) => {
    act(() => description().focus());
    act(() => void change(description().editor));
  };
  // Six characters of "Sites " and 10,000 more make 10,006, which is too long to be saved.
  write(({ commands }) => commands.setContent(`Sites ${'x'.repeat(10_000)}`));
  // The page goes without a blur and is opened afresh. The server still has the old text, so the
  // long one can come only from what was kept on this side.
  cleanup();
  await open({ description: 'Twelve sites' });
  // Trying again doesn't help while the text is too long: the note stays, and the final check
  // shows that no request went out for it.
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }));
  expect(screen.getByText(/This text isn't saved/)).toBeTruthy();
  // Positions in the editor start at 1 inside the first paragraph, so "Sites" ends at 6. From
  // there to 10,007 lie the space and the 10,000 letters, and just the word remains.
  write(({ commands }) => commands.deleteRange({ from: 6, to: 10_007 }));
  act(() => description().blur());
  await waitFor(() => expect(changes()).toEqual([['PUT', '/projects/41', { description: 'Sites' }]]));
});
