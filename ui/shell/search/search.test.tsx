/*
 * Drives the search fields in the top bar as a person would, by keys and typing, and checks where
 * that leads. Most tests render TopBar in a MemoryRouter through openAt; Address sits beside it
 * and writes the current address and the navigate function into variables of the module, where the
 * tests read them. Results that open a chat or a task do so by window events, which beforeEach
 * routes into led. The last test renders TaskSearch alone, with a router whose address moves only
 * when the test says so.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter, type Navigator, Router, useLocation, useNavigate } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { searchRequests } from '../../chat';
import { fire, listen } from '../../core/events';
import { AuthContext } from '../../core/session/context';
import type { AuthContextValue } from '../../core/session/types';
import { forgetTyped } from '../../core/window/typed-ahead';
import { WriteOn } from '../../core/window/WriteOn';
import { taskService } from '../../tasks';
import { TopBar } from '../TopBar';
import { TaskSearch } from './TaskSearch';

/** Where the person is led: addresses, and window events with their details. */
let address: string;
/**
 * Lets a test move through the history from outside the components, as the browser's own buttons
 * would.
 */
let go: ReturnType<typeof useNavigate>;
const led = vi.fn();
let ends: (() => void)[];

/**
 * Draws nothing; it runs again at each change of the location, which keeps address and go up to
 * date.
 */
function Address(): null {
  const { pathname, search } = useLocation();
  address = pathname + search;
  go = useNavigate();
  return null;
}

/**
 * The session holds just an employee and no workspaces, hence the cast. The id 101 matters: it is
 * one half of the conversation dm_101_103 expected below.
 */
function openAt(route: string): void {
  const session = {
    employee: { id: 101, name: 'Ines Halvorsen' },
    workspaces: [],
  } as unknown as AuthContextValue;
  render(
    <MemoryRouter initialEntries={[route]}>
      <AuthContext value={session}>
        <WriteOn />
        <TopBar />
        <Address />
      </AuthContext>
    </MemoryRouter>,
  );
}

// Each of the three sources holds one hit for 'owe': Owen Treharne, the task 'Owe nobody' and a
// message that names Owen. The message is returned whatever is searched for.
beforeEach(() => {
  vi.spyOn(taskService, 'getCompanyEmployees').mockResolvedValue([
    { id: 101, name: 'Ines Halvorsen' },
    { id: 103, name: 'Owen Treharne' },
  ]);
  vi.spyOn(taskService, 'getOwnTasks').mockResolvedValue([{ id: 901, title: 'Owe nobody' }]);
  vi.spyOn(searchRequests, 'searchAllMessages').mockResolvedValue({
    items: [{ id: 7, message: 'Is Owen on site?', group: { id: 12, name: 'general' } }],
    hasMore: false,
    total: 1,
  });
  // listen gives back the function that ends it; these are kept so that no listener lives on into
  // the next test.
  ends = (['app:navigate-to-chat', 'app:navigate-to-task'] as const).map((event) =>
    listen(event, (detail) => led(event, detail)),
  );
});
afterEach(() => {
  for (const end of ends) end();
  // No chat opens here, which would take what is typed on the way to it.
  forgetTyped();
  vi.restoreAllMocks();
  // led is made once for all tests, so its calls are emptied here, or the next test would count
  // them as well.
  led.mockClear();
});

// The steps follow the order of the list: person, task, message. With no step down, Enter takes
// the person, so the first row is chosen from the start.
test.each([
  [0, 'app:navigate-to-chat', { conversationId: 'dm_101_103', isGroup: false }],
  [1, 'app:navigate-to-task', { taskId: 901 }],
  [2, 'app:navigate-to-chat', { groupId: 12, isGroup: true, messageId: 7 }],
])('from the key for searching, %i steps down lead to %s with %o', async (steps, event, detail) => {
  openAt('/');
  act(() => fire('keyboard-search'));
  await userEvent.keyboard('owe');
  // Messages are asked for only after a pause in typing. Waiting for theirs makes sure that the
  // list is complete before the arrows count its rows.
  await screen.findByRole('option', { name: /on site/ });
  await userEvent.keyboard(`${'{ArrowDown}'.repeat(steps)}{Enter}`);
  expect(led.mock.calls).toEqual([[event, detail]]);
  expect(screen.queryByRole('listbox')).toBeNull();
  forgetTyped();
  // The next search begins anew, also with the same words.
  act(() => fire('keyboard-search'));
  await userEvent.keyboard('owe');
  await screen.findByRole('option', { name: /on site/ });
  await userEvent.keyboard('{Enter}');
  expect(led).toHaveBeenLastCalledWith('app:navigate-to-chat', {
    conversationId: 'dm_101_103',
    isGroup: false,
  });
});

test('one letter finds nothing yet, and Escape empties the field before it leads back', async () => {
  openAt('/');
  const before = screen.getByRole('button', { name: /profile menu/ });
  before.focus();
  const field = screen.getByRole<HTMLInputElement>('combobox');
  await userEvent.type(field, 'o');
  expect(screen.queryByRole('listbox')).toBeNull();
  await userEvent.type(field, 'w');
  await screen.findByRole('listbox');
  await userEvent.keyboard('{Escape}');
  // The first Escape closes the list and empties the field but leaves the focus there; only the
  // second gives it back to the button that had it before.
  expect([screen.queryByRole('listbox'), field.value, document.activeElement]).toEqual([null, '', field]);
  await userEvent.keyboard('{Escape}');
  expect(document.activeElement).toBe(before);
});

test('on the tasks the field stands for the search in the address', async () => {
  openAt('/tasks?view=trash');
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'Search tasks' });
  await userEvent.type(field, 'g');
  // A single letter stays in the field and does not reach the address.
  expect(address).toBe('/tasks?view=trash');
  await userEvent.type(field, 'auge ');
  expect(address).toBe('/tasks?view=trash&search=gauge+');
  // Five steps back turn 'gauge ' into 'g'. The last one written is 'ga', since a lone letter
  // leaves the address as it was.
  await userEvent.type(field, '{Backspace}{Backspace}{Backspace}{Backspace}{Backspace}');
  expect([field.value, address]).toEqual(['g', '/tasks?view=trash&search=ga']);
  await userEvent.clear(field);
  expect(address).toBe('/tasks?view=trash');
  // These words were not typed here, so the field has to take them over from the address.
  await act(async () => go('/tasks?search=weir'));
  expect(field.value).toBe('weir');
});

test('anyone who looks something up from the page of a task is back there by Escape, but not from the list', async () => {
  openAt('/tasks?taskId=901');
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'Search tasks' });
  await userEvent.type(field, 'weir');
  expect(address).toBe('/tasks?search=weir');
  // The first two letters added one entry to the history and the later ones replaced it, so a
  // single step back reaches the task.
  await userEvent.keyboard('{Escape}');
  expect([address, field.value]).toEqual(['/tasks?taskId=901', '']);
  expect(document.activeElement).not.toBe(field);
  await userEvent.type(field, 'weir');
  // Leaving the field ends the way back: Escape now empties the search and stays on the list.
  await userEvent.tab();
  await userEvent.type(field, '{Escape}');
  expect(address).toBe('/tasks');
  await act(async () => go(-1));
  expect(address).toBe('/tasks?taskId=901');
});

test('an address that comes late takes back nothing of what was typed meanwhile', async () => {
  // replace does nothing here, so what is typed never arrives by itself; each rerender plays an
  // address that comes in late.
  const navigator = { createHref: String, replace: vi.fn() } as unknown as Navigator;
  const at = (search: string) => (
    <Router location={{ pathname: '/tasks', search }} navigator={navigator}>
      <TaskSearch />
    </Router>
  );
  const { rerender } = render(at(''));
  const field = screen.getByRole<HTMLInputElement>('textbox');
  await userEvent.type(field, 'weir');
  // 'we', 'wei' and 'weir' are on their way. The arrival of 'we' is known as the field's own and
  // must not shorten 'weir'.
  rerender(at('?search=we'));
  expect(field.value).toBe('weir');
  rerender(at('?search=weir'));
  // Once 'weir' has arrived, the earlier words are forgotten. The same 'we' now counts as a change
  // from outside, and the field follows it.
  rerender(at('?search=we'));
  expect(field.value).toBe('we');
});
