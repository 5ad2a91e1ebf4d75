/*
 * Drives the pickers through the keyboard and pointer as a user would, with fetch replaced.
 * Reading labels is answered at once, while a request to create one hangs until the test calls
 * create with a response, which lets a test act in between. Each picker opens from the same plain
 * button, and the tests look at what the callbacks were told or what is on the screen.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fire } from '../../core/events';
import { LabelPicker } from './LabelPicker';
import { PriorityPicker } from './PriorityPicker';
import { ProjectPicker } from './ProjectPicker';
import { StatusMenu } from './StatusMenu';
import { TaskDatesPopover } from './TaskDatesPopover';

/**
 * Two more than a task can have, so that the test of the limit has labels left to try.
 */
const LABELS = Array.from({ length: 12 }, (_, n) => ({
  id: n + 1,
  name: `Label ${n + 1}`,
  color: '#22C55E',
}));

/** Returns the request that makes a label. */
let create: (answer: Response) => void;
/**
 * The bodies sent to create labels, in order. It is shared by the tests and emptied after each.
 */
const asked: unknown[] = [];
const opener = <button type="button">Open</button>;
const open = () => userEvent.click(screen.getByRole('button', { name: 'Open' }));
const option = (name: string) => screen.getByRole('option', { name });

beforeEach(() => {
  // Tells the two requests apart by method alone and ignores the address. Anything but GET is
  // recorded, then left open until create is called.
  vi.stubGlobal('fetch', async (_: string, { method, body }: RequestInit) => {
    if (method === 'GET') return Response.json({ status: true, data: { labels: LABELS, palette: [] } });
    asked.push(JSON.parse(`${body}`));
    return new Promise<Response>((answer) => {
      create = answer;
    });
  });
});
afterEach(() => {
  fire('workspace:changed');
  asked.length = 0;
  vi.unstubAllGlobals();
});

/**
 * Plays the caller that holds the selection, so that choices build on one another; the output
 * shows the ids in their order.
 */
function Labels({ first = [] as number[] }) {
  const [selected, setSelected] = useState(first);
  return (
    <>
      <LabelPicker selected={selected} onChange={setSelected}>
        {opener}
      </LabelPicker>
      <output>{selected.join(' ')}</output>
    </>
  );
}
/**
 * An output element has the role status. The hidden option finds it even where the open popover
 * takes the rest of the page out of the accessibility tree.
 */
const selected = () => screen.getByRole('status', { hidden: true }).textContent;

it('a status is chosen by its digit, and told only when it is another one', async () => {
  const onChange = vi.fn();
  const menu = (disabledReason?: string) => (
    <StatusMenu value="done" onChange={onChange} disabledReason={disabledReason}>
      {opener}
    </StatusMenu>
  );
  const { rerender } = render(menu());
  for (const key of '31') {
    await open();
    await userEvent.keyboard(key);
    expect(screen.queryByRole('menu')).toBeNull();
  }
  expect(onChange.mock.calls).toEqual([['todo']]);
  // With a reason given the digit changes nothing, and the reason takes the place of the hint
  // about the digits.
  rerender(menu('Not yours'));
  await open();
  await userEvent.keyboard('2');
  expect(screen.getByText('Not yours')).toBeTruthy();
  expect(onChange).toHaveBeenCalledTimes(1);
});

it('a priority can be taken away only where that is allowed', async () => {
  const onChange = vi.fn();
  render(
    <PriorityPicker value="high" onChange={onChange} allowNone={false}>
      {opener}
    </PriorityPicker>,
  );
  await open();
  // The row for none is left out, so 0 does nothing and the menu stays open for the next key.
  await userEvent.keyboard('0');
  expect(screen.getAllByRole('menuitemradio')).toHaveLength(3);
  await userEvent.keyboard('1');
  // The present priority is told again, unlike in the status menu.
  expect(onChange.mock.calls).toEqual([['high']]);
});

it('a new label joins the labels as they are once it is made', async () => {
  render(<Labels first={[1]} />);
  await open();
  // The name exists apart from its case, so there is no row to create it, and Enter takes nothing
  // until the arrow keys lead to a row.
  await userEvent.keyboard(`label 2{Enter}`);
  expect(selected()).toBe('1');
  await userEvent.clear(screen.getByRole('combobox'));
  // The field keeps 50 of the 60 letters. The first Enter settles the name, the second takes the
  // first colour.
  await userEvent.keyboard(`${'x'.repeat(60)}{Enter}{Enter}`);
  expect(asked).toEqual([{ name: 'x'.repeat(50), color: '#95A2B3' }]);
  expect(screen.getByText('Creating…')).toBeTruthy();
  // Changes the selection from 1 to 3 while the request is open. The answer has to add 40 to that,
  // not to the 1 from before.
  await userEvent.click(option('Label 3'));
  await userEvent.click(option('Label 1'));
  await act(async () => create(Response.json({ status: true, data: { label: { id: 40, name: 'x' } } })));
  expect(selected()).toBe('3 40');

  // This time the arrow key goes to another colour first. The request is then refused, which must
  // show the message, put the name back in the search and leave the selection as it was.
  await userEvent.keyboard('Tide{Enter}{ArrowDown}{Enter}');
  await act(async () => create(Response.json({ status: false, message: 'No more' }, { status: 422 })));
  expect(screen.getByRole('alert').textContent).toBe('No more');
  expect(screen.getByRole<HTMLInputElement>('combobox').value).toBe('Tide');
  expect(selected()).toBe('3 40');
});

it('a label that is made after the picker has closed is still chosen', async () => {
  const told: string[] = [];
  // The selection is fixed at 1 here, and changes and closings go into one array, so that their
  // order can be checked.
  render(
    <LabelPicker selected={[1]} onChange={(ids) => told.push(ids.join(' '))} onClose={() => told.push('end')}>
      {opener}
    </LabelPicker>,
  );
  await open();
  // Escape closes the picker with the request still open, so the first "end" comes before the new
  // label.
  await userEvent.keyboard('Tide{Enter}{Enter}{Escape}');
  expect(told).toEqual(['end']);
  await act(async () => create(Response.json({ status: true, data: { label: { id: 40, name: 'Tide' } } })));
  expect(told).toEqual(['end', '1 40', 'end']);
});

it('a task takes ten labels', async () => {
  render(<Labels first={LABELS.slice(0, 10).map(({ id }) => id)} />);
  await open();
  expect(screen.getByText('A task can have up to 10 labels.')).toBeTruthy();
  // Taking 10 off makes room, 11 goes on and off again, and 12 takes the last place, which leaves
  // 1 to 9 and 12.
  await userEvent.click(option('Label 10'));
  await userEvent.click(option('Label 11'));
  await userEvent.click(option('Label 11'));
  await userEvent.click(option('Label 12'));
  expect(selected()).toBe('1 2 3 4 5 6 7 8 9 12');
});

it('projects can be searched once there are many, and those of others are closed', async () => {
  // Only the second project is closed to new tasks. None has a key, so each badge comes from the
  // name.
  const projects = Array.from({ length: 7 }, (_, n) => ({
    project_id: n + 1,
    project_name: `Project ${n + 1}`,
    can_create_tasks: n !== 1,
  }));
  const onChange = vi.fn();
  const picker = (count: number) => (
    <ProjectPicker projects={projects.slice(0, count)} value={1} onChange={onChange} allowPersonal>
      {opener}
    </ProjectPicker>
  );
  // Six projects are the most that are shown without a search field; the seventh brings it.
  const { rerender } = render(picker(6));
  await open();
  expect(screen.queryByRole('combobox')).toBeNull();
  // The cursor starts at the present Project 1. One step down is the closed Project 2, where Enter
  // does nothing; two steps up lead to "No project", so null is the only call.
  await userEvent.keyboard('{ArrowDown}{Enter}{ArrowUp}{ArrowUp}{Enter}');
  expect(onChange.mock.calls).toEqual([[null]]);
  rerender(picker(7));
  await open();
  await userEvent.type(screen.getByRole('combobox'), '7');
  // The text of the row is its badge followed by its name. "No project" has gone because something
  // is searched for.
  expect(screen.getAllByRole('option').map((row) => row.textContent)).toEqual(['PROProject 7']);
  // The 8 joins the 7 already written, and no project holds "78".
  await userEvent.type(screen.getByRole('combobox'), '8');
  expect(screen.getByText('No matching projects.')).toBeTruthy();
});

it('a task cannot be due before it starts', async () => {
  const onChange = vi.fn();
  render(
    <TaskDatesPopover start="2026-03-12T09:00" due="2026-03-20T09:00" onChange={onChange}>
      {opener}
    </TaskDatesPopover>,
  );
  await open();
  const press = (name: RegExp) => userEvent.click(screen.getByRole('button', { name }));
  await press(/^Due date/);
  // Moves the due date to the day of the start, so that the time alone decides whether the two are
  // in order.
  await press(/^Thursday, March 12, 2026/);
  // Shows how a typed time is read: 2:30 and 3 mean the afternoon, 9.30 the morning, and a leading
  // zero as in 02:30 keeps to the early hours. The last entry has to stay before 9:00am, because
  // the checks after the loop need a due time of 8:45am ahead of the start.
  for (const [typed, chosen] of [
    ['14:30', '2:30pm'],
    ['12:15', '12:15pm'],
    ['2 pm', '2:00pm'],
    ['9am', '9:00am'],
    ['2:30', '2:30pm'],
    ['3', '3:00pm'],
    ['02:30', '2:30am'],
    ['9.30', '9:30am'],
    ['930', '9:30am'],
    ['0930', '9:30am'],
    ['1300', '1:00pm'],
    ['7.15pm', '7:15pm'],
    ['8:3{ArrowDown}', '8:45am'],
  ]) {
    await press(/^Due time/);
    await userEvent.keyboard(`${typed}{Enter}`);
    expect(screen.getByRole('button', { name: /^Due time/ }).getAttribute('aria-label')).toBe(
      `Due time: ${chosen}`,
    );
  }
  expect(screen.getByText('Due must be after start.')).toBeTruthy();
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Done' }).disabled).toBe(true);
  // Clear isn't held back by the wrong order, as it empties both dates without submitting the
  // form.
  await userEvent.click(screen.getByRole('button', { name: 'Clear' }));
  expect(onChange.mock.calls).toEqual([[{ start: '', due: '' }]]);
});

it('a due date needs no time: it lasts until the end of its day', async () => {
  const onChange = vi.fn();
  // The due date is given without a time, which the form takes as a day with an empty clock.
  render(
    <TaskDatesPopover start="" due="2026-03-20" onChange={onChange}>
      {opener}
    </TaskDatesPopover>,
  );
  await open();
  expect(document.activeElement?.getAttribute('aria-label')).toMatch(/^Due date/);
  // Enter opens the calendar on the 20th, the arrow goes to the 21st and the second Enter takes
  // it.
  await userEvent.keyboard('{Enter}{ArrowRight}{Enter}');
  await userEvent.click(screen.getByRole('button', { name: 'Done' }));
  expect(onChange.mock.calls).toEqual([[{ start: '', due: '2026-03-21T23:59' }]]);
});

it('the first letters of a project lead to it where there is no search', async () => {
  const onChange = vi.fn();
  // The ids start at 0, so the test also shows that 0 counts as a project and isn't mistaken for
  // none.
  const projects = ['Depot move', 'River board', 'Spring site visits'].map((project_name, project_id) => ({
    project_id,
    project_name,
  }));
  render(
    <ProjectPicker projects={projects} value={undefined} allowPersonal onChange={onChange}>
      {opener}
    </ProjectPicker>,
  );
  // The last names none of them, and nothing is taken in its place.
  for (const keys of ['river{Enter}', 'Spring s{Enter}', 'mo ', 'road{Enter}']) {
    // Opens the picker anew for each entry. The space in "Spring s" belongs to the name, whereas
    // after "mo" it takes the row, and "mo" finds "Depot move" by its second word.
    await open();
    await userEvent.keyboard(keys);
  }
  expect(onChange.mock.calls).toEqual([[1], [2], [0]]);
});

it('what could not be loaded is no empty list, and comes on "Retry"', async () => {
  // Keeps the fetch set up before each test, to be put back ahead of the retry.
  const load = fetch;
  vi.stubGlobal('fetch', async () => Response.json({}, { status: 500 }));
  const onRetry = vi.fn();
  render(
    <>
      <Labels />
      <ProjectPicker projects={[]} value={undefined} onChange={() => {}} onRetry={onRetry}>
        <button type="button">Project</button>
      </ProjectPicker>
    </>,
  );
  await open();
  const retry = await screen.findByRole('button', { name: 'Retry' });
  expect(screen.getByRole('alert').textContent).toContain('Couldn’t load labels');
  vi.stubGlobal('fetch', load);
  await userEvent.click(retry);
  await screen.findByRole('option', { name: 'Label 1' });
  await userEvent.keyboard('{Escape}');

  await userEvent.click(screen.getByRole('button', { name: 'Project' }));
  // With onRetry given the list offers a retry instead of saying that there are no projects.
  expect(screen.queryByText('No projects yet.')).toBeNull();
  await userEvent.click(screen.getByRole('button', { name: 'Retry' }));
  // The picker doesn't load anything itself; it only passes the press on to its caller.
  expect(onRetry).toHaveBeenCalledOnce();
});
