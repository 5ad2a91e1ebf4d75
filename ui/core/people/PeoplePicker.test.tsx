/*
 * Draws the picker with a stubbed `fetch` and works it by keys and clicks as a user would. The
 * answer passes through the real reading of employees before it becomes rows, so these tests also
 * cover who is left out and how namesakes are told apart. `rows` turns each option into a short
 * text, with "+" for a selected one, which lets one comparison check order, choice and wording.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { fire } from '../events';
import { PeoplePicker } from './PeoplePicker';

afterEach(() => {
  // Colleagues are kept under one key for 30 minutes, so an answer left over from one test would
  // serve the next.
  fire('workspace:changed');
  vi.unstubAllGlobals();
});

const INES = { id: 7, name: 'Ines Halvorsen', image: '' };
/**
 * The second entry has the id of the person selected above, so the two make one row. The third has
 * no name and gets no row.
 */
const ANSWER = {
  data: [{ id: 3, name: 'Owen Treharne' }, { employee_id: 7, name: 'Ines Halvorsen' }, { id: 4 }],
};

/**
 * The picker does not keep the selection itself, so the ticks only move if a parent takes over
 * what `onToggle` says.
 */
function Assignees() {
  const [selected, setSelected] = useState([INES]);
  return (
    <PeoplePicker
      selected={selected}
      onToggle={(person, isOn) =>
        setSelected(isOn ? [...selected, person] : selected.filter(({ id }) => id !== person.id))
      }
      searchLabel="Search employees..."
    />
  );
}

const rows = () =>
  screen
    .queryAllByRole('option')
    .map((row) => `${row.getAttribute('aria-selected') === 'true' ? '+' : '-'}${row.textContent}`);

it('offers the colleagues, the selected first, and keeps their order while they are ticked by keys', async () => {
  vi.stubGlobal('fetch', async () => Response.json(ANSWER));
  render(<Assignees />);
  expect(screen.getByText('Loading people…')).toBeTruthy();
  const search = await screen.findByRole('combobox', { name: 'Search employees...' });
  expect(rows()).toEqual(['+Ines Halvorsen', '-Owen Treharne']);
  // The first Enter unticks the top row and the second ticks the one below. Neither row moves, as
  // the picker keeps the order in which it first met them.
  await userEvent.type(search, '{Enter}{ArrowDown}{Enter}');
  expect(rows()).toEqual(['-Ines Halvorsen', '+Owen Treharne']);
  await userEvent.type(search, 'tre');
  expect(rows()).toEqual(['+Owen Treharne']);
});

it('takes the keys of the popover that has waited for it', async () => {
  vi.stubGlobal('fetch', async () => Response.json(ANSWER));
  render(
    <div role="dialog" tabIndex={-1}>
      <PeoplePicker selected={[]} onToggle={() => {}} />
    </div>,
  );
  // The answer is not here yet and the picker shows only a line of text, so the focus has to move
  // on when the list appears.
  screen.getByRole('dialog').focus();
  const people = await screen.findByRole('listbox', { name: 'People' });
  expect(document.activeElement).toBe(people);
});

it('takes one name after the other where there is no search', async () => {
  vi.stubGlobal('fetch', async () => Response.json(ANSWER));
  const onToggle = vi.fn();
  render(<PeoplePicker selected={[]} onToggle={onToggle} />);
  (await screen.findByRole('listbox')).focus();
  // Backspace mends the first name, and Enter ends each one so that the next starts afresh. The
  // name that nobody has must choose nobody, not the person found before.
  await userEvent.keyboard('owm{Backspace}en{Enter}greta{Enter}ines{Enter}');
  expect(onToggle.mock.calls.map(([{ id }]) => id)).toEqual([3, 7]);
});

it('says that the colleagues could not be loaded, and asks for them again', async () => {
  const fetch = vi.fn(async () => Response.json({}, { status: 500 }));
  vi.stubGlobal('fetch', fetch);
  render(<PeoplePicker selected={[]} onToggle={() => {}} leavesOut={INES.id} />);
  const retry = await screen.findByRole('button', { name: 'Retry' });
  expect(screen.getByRole('alert').textContent).toContain('Couldn’t load people');
  fetch.mockImplementation(async () => Response.json(ANSWER));
  await userEvent.click(retry);
  // This accepts exactly one option, so it would also fail if the person in `leavesOut` were
  // offered.
  await screen.findByRole('option');
  expect(rows()).toEqual(['-Owen Treharne']);
});

it('tells two of one name apart by their addresses', async () => {
  const data = [3, 4].map((id) => ({ id, name: 'Yusuf Demirel', email: `yusuf${id}@tarnfield.com` }));
  vi.stubGlobal('fetch', async () => Response.json({ data }));
  // The selected person is not in the answer and still gets a row, as the selected are added to
  // those on offer.
  render(<PeoplePicker selected={[INES]} onToggle={() => {}} searchLabel="Search" />);
  await screen.findByRole('combobox');
  expect(rows()).toEqual([
    '+Ines Halvorsen',
    '-Yusuf Demirelyusuf3@tarnfield.com',
    '-Yusuf Demirelyusuf4@tarnfield.com',
  ]);
});
