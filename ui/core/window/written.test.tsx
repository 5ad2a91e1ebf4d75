import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useKeptForm } from '../session/use-kept-form';
import { WriteOn } from './WriteOn';
import { halfWrittenField } from './written';

const BEGUN = { name: 'Harbour authority', notes: '' };

function Invoice() {
  const { form, change, forget } = useKeptForm(
    'test_invoice',
    () => BEGUN,
    ({ notes }) => notes !== '',
  );
  return (
    <form>
      <input aria-label="Name" value={form.name} readOnly />
      <input aria-label="Address" />
      <textarea
        aria-label="Notes"
        value={form.notes}
        onChange={(event) => change({ notes: event.currentTarget.value })}
      />
      <button type="button" onClick={forget}>
        Send
      </button>
    </form>
  );
}

beforeEach(() => history.replaceState({}, '', '/invoicing'));
afterEach(() => {
  cleanup();
  localStorage.clear();
});

/** What happens before the screen opens again, and whether the next key finds the field. */
test.each<[what: string, happens: () => void, isFound: boolean]>([
  ['left a text half-written', () => {}, true],
  ['sent it', () => fireEvent.click(screen.getByText('Send')), false],
  ['goes to another screen', () => history.replaceState({}, '', '/settings'), false],
])('whoever has %s and comes to a screen writes on there', (_, happens, isFound) => {
  const { unmount } = render(<Invoice />);
  const notes = screen.getByLabelText('Notes');
  notes.focus();
  fireEvent.change(notes, { target: { value: 'The second workshop' } });
  happens();
  unmount();

  render(
    <>
      <WriteOn />
      <a href="#invoice">Invoice</a>
      <Invoice />
    </>,
  );
  const link = screen.getByText('Invoice');
  link.focus();
  fireEvent.pointerDown(link);
  fireEvent.keyDown(link, { key: ' ' });
  const field = screen.getByLabelText<HTMLTextAreaElement>('Notes');
  expect([document.activeElement === field, field.selectionStart]).toEqual([
    isFound,
    isFound ? 19 : expect.any(Number),
  ]);
});

test('a page that is loaded anew knows in which field somebody was writing', async () => {
  render(<Invoice />);
  const notes = screen.getByLabelText('Notes');
  notes.focus();
  fireEvent.change(notes, { target: { value: 'The second \nworkshop ' } });
  window.dispatchEvent(new Event('pagehide'));
  // As a description does that was saved.
  fireEvent.change(notes, { target: { value: 'The second\nworkshop' } });
  vi.resetModules();
  const { halfWrittenField } = await import('./written');
  expect(halfWrittenField()).toBe(notes);
});

test('whoever had gone on to an empty field comes back to that one', () => {
  const { unmount } = render(<Invoice />);
  const notes = screen.getByLabelText('Notes');
  notes.focus();
  fireEvent.change(notes, { target: { value: 'The second workshop' } });
  screen.getByLabelText('Address').focus();
  unmount();
  render(<Invoice />);
  expect(halfWrittenField()).toBe(screen.getByLabelText('Address'));
});
