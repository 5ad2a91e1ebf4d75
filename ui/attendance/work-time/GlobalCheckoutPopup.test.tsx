/*
 * Drives the check-out popup through the page, against canned server answers and a clock the tests
 * can move. Mostly leave() mounts an opener beside the popup and presses it, then press(), write()
 * and written() act on the dialog and read it, while asked() and sent tell which requests went
 * out. Drafts outlive cleanup(), so a second leave() within a test is a later visit by the same
 * employee, often with another answer from the server. Answers given as functions are evaluated
 * per request, which lets a test change the server's mind halfway.
 */
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { type Answers, Refused } from '../../core/session/fixtures';
import { typeAhead } from '../../core/window/typed-ahead';
import { checkOut, setLogoutAfterCheckout, takeLogoutAfterCheckout } from '../state/actions';
import { attendance } from '../state/attendance';
import { attendanceApi } from '../state/client';
import { clearAuth, eachOnItsOwnDay, pass, showTo } from './fixtures';
import { GlobalCheckoutPopup } from './GlobalCheckoutPopup';
// Loaded before the tests, whose time does not count then.
import './SummaryEditor';

eachOnItsOwnDay();

/**
 * The popup has no opener of its own, so this button calls checkOut as any other part of the
 * window would.
 */
const Leave = () => (
  <button type="button" onClick={checkOut}>
    Leave
  </button>
);

/**
 * Given answers are spread last and so replace the default, a summary "Gauges" that is already
 * submitted. The editor is a lazy chunk: without waiting for its import, the fallback would still
 * stand where the textbox is looked up.
 */
async function leave(answers: Answers = {}) {
  const saved = { success: true, data: { summary_text: '<p>Gauges</p>' } };
  const day = await showTo(
    { answers: { '/get-today-summary': saved, ...answers } },
    <>
      <Leave />
      <GlobalCheckoutPopup />
    </>,
  );
  await press('Leave');
  await vi.dynamicImportSettled();
  await pass();
  return day;
}

/**
 * getByRole throws when no button or several bear the name, so a press also asserts that the
 * button is there. The time passed afterwards lets requests and timers finish.
 */
async function press(name: string): Promise<void> {
  fireEvent.click(screen.getByRole('button', { name }));
  await pass(500);
}

/**
 * textContent joins paragraphs with nothing between them: "Oars" and "Boats" in two paragraphs
 * read "OarsBoats". Non-breaking blanks are read as ordinary ones.
 */
const written = () => screen.getByRole('textbox').textContent?.replaceAll('\u00a0', ' ');
/**
 * Text arrives as a paste at the cursor, hence through the editor's own paste handling, and adds
 * to what is there instead of replacing it.
 */
const write = (text: string) =>
  fireEvent.paste(screen.getByRole('textbox'), { clipboardData: { getData: () => text } });

const isOpen = () => screen.queryByRole('dialog') !== null;

it('checks out with the summary saved so far, and signs out only if that was asked for', async () => {
  const { asked } = await leave();
  expect(written()).toBe('Gauges');
  await press('Submit & Check Out');
  expect([asked('/write-summary'), asked('/check-out'), isOpen()]).toEqual([1, 1, false]);
  expect(clearAuth).not.toHaveBeenCalled();
});

it('keeps the employee at work and signed in until the server takes the summary', async () => {
  // Read anew at each request, so the assignment further down turns the refusal into a success
  // without mounting again.
  let verdict: object = { success: false, message: 'Name your project.' };
  setLogoutAfterCheckout(true);
  const { asked } = await leave({ '/write-summary': () => verdict });
  await press('Submit & Check Out');
  expect(screen.getByRole('alert').textContent).toBe('Name your project.');
  expect([asked('/check-out'), isOpen()]).toEqual([0, true]);
  expect(clearAuth).not.toHaveBeenCalled();

  // The refused attempt threw before submit() reached takeLogoutAfterCheckout(), so the wish to
  // sign out is still there for this one.
  verdict = { success: true };
  await press('Submit & Check Out');
  expect(isOpen()).toBe(false);
  expect(clearAuth).toHaveBeenCalledOnce();
});

it.each(['Cancel', 'Escape', 'A notice that is pressed'])('%s gives up the sign-out as well', async (way) => {
  setLogoutAfterCheckout(true);
  const { asked } = await leave();
  if (way === 'Cancel') await press('Cancel');
  else if (way !== 'Escape') act(typeAhead);
  else fireEvent.keyDown(document.body, { key: 'Escape' });
  // Closing takes the wish without acting on it. Were it left behind, a later check-out would sign
  // the employee out unasked.
  expect([asked('/write-summary'), isOpen(), takeLogoutAfterCheckout()]).toEqual([0, false, false]);
});

it('keeps what was written for the day until it is submitted', async () => {
  await leave();
  await press('Cancel');
  cleanup();
  // Only opened, it has kept nothing: what was saved since is shown.
  await leave({ '/get-today-summary': { success: true, data: { summary_text: '<p>Boats</p>' } } });
  expect(written()).toBe('Boats');
  write('  and   oars\t\t12 ');
  await press('Cancel');
  cleanup();

  // The work goes on after midnight.
  vi.setSystemTime(new Date(2026, 2, 3, 0, 10));
  // Ten past midnight on 3 March the shift of the day before still runs, so its draft must be
  // found under that work day and not under the calendar date.
  await leave({ '/get-today-summary': { success: true, data: { summary_text: '<p>Boats</p>' } } });
  expect(written()).toBe('Boats  and   oars\u2003\u200312 ');
  await press('Submit & Check Out');
  await press('Leave');
  // Submitting has used up the draft, so the canned "Boats" of the server shows again.
  expect(written()).toBe('Boats');
});

it('opens again on a page that is loaded anew while somebody writes', async () => {
  await leave();
  fireEvent(window, new Event('pagehide'));
  cleanup();
  // wasOpen is set while its module loads, so only fresh modules can pick up what was kept at
  // pagehide. The fixtures are imported anew too, to share their state with the new popup. Nobody
  // presses Leave here.
  vi.resetModules();
  const { showTo: showAnew } = await import('./fixtures');
  const { GlobalCheckoutPopup: Popup } = await import('./GlobalCheckoutPopup');
  await showAnew({}, <Popup />);
  await pass(500);
  expect(isOpen()).toBe(true);
});

it('has an ordinary blank between the words where a draft ended with one', async () => {
  const draft = { success: true, data: { summary_text: '<p>Gauges and&nbsp;</p>' } };
  const { sent } = await leave({ '/get-today-summary': draft });
  write('boats');
  await press('Submit & Check Out');
  const submitted = sent.find(({ path }) => path === '/write-summary')?.body;
  // The non-breaking blank that ended the draft has become an ordinary one, now that a word
  // follows it.
  expect(submitted).toMatchObject({ summary_text: '<p>Gauges and boats</p><p><br></p>' });
});

it('goes on in the middle of the text where it was closed', async () => {
  await leave();
  write(' and boats');
  const words = document.createTreeWalker(screen.getByRole('textbox'), NodeFilter.SHOW_TEXT).nextNode();
  // Offset 6 lies between "Gauges" and " and boats". The focus is moved by hand afterwards because
  // fireEvent.click does not move it as a real click does.
  getSelection()?.collapse(words, 'Gauges'.length);
  screen.getByRole('button', { name: 'Cancel' }).focus();
  await press('Cancel');
  await press('Leave');
  write(', oars');
  expect(written()).toBe('Gauges, oars and boats');
});

it('shows what was submitted elsewhere since a draft was begun, and offers the draft until it is used', async () => {
  await leave({ '/get-today-summary': { success: true, data: {} } });
  write('Oars');
  await press('Cancel');
  cleanup();

  // "Oars" was begun when nothing was submitted. Now the server has "Gauges", which takes the
  // editor, and the draft is only offered.
  await leave();
  expect(written()).toBe('Gauges');
  write('!');
  await press('Cancel');
  cleanup();

  await leave();
  expect(written()).toBe('Gauges!');
  // Using a draft swaps the two texts. "Gauges!" differs from the submitted "Gauges", so it counts
  // as the employee's own words and is offered in turn.
  await press('Use the draft');
  expect(written()).toBe('Oars');
  await press('Cancel');
  await press('Leave');
  expect(written()).toBe('Oars');
  // What was written beside it waits in its place.
  await press('Use the draft');
  expect(written()).toBe('Gauges!');
});

it('still offers a draft when another summary was submitted beside it', async () => {
  await leave({ '/get-today-summary': { success: true, data: {} } });
  write('Oars');
  await press('Cancel');
  cleanup();

  await leave();
  write('!');
  await press('Submit & Check Out');
  await press('Leave');
  expect(written()).toBe('Gauges');
  await press('Use the draft');
  expect(written()).toBe('Oars');
  await press('Submit & Check Out');
  await press('Leave');
  // This time the text that "Oars" replaced was the submitted "Gauges" itself, which is not worth
  // offering, so nothing is left over.
  expect(screen.queryByRole('button', { name: 'Use the draft' })).toBeNull();
});

it('offers a draft whose day is over, also where its popup was still open at midnight', async () => {
  let submitted = '';
  await leave({ '/get-today-summary': () => ({ success: true, data: { summary_text: submitted } }) });
  write('Oars');
  // From another device, which has checked out as well.
  submitted = '<p>Gauges</p>';
  // Without the record of the shift, the new date counts, while the open popup still holds the
  // draft of the day on which it opened.
  attendance.setState({ currentSummary: undefined });
  vi.setSystemTime(new Date(2026, 2, 3, 9));
  await press('Submit & Check Out');
  expect(written()).toBe('Gauges');
  write('!');
  await press('Cancel');
  cleanup();

  vi.setSystemTime(new Date(2026, 2, 4, 9));
  attendance.setState({ currentSummary: undefined });
  await leave({ '/get-today-summary': { success: true, data: {} } });
  expect(written()).toBe('');
  await press('Use the draft');
  // Both unfinished texts of the past day come back as one offer, the later "Gauges!" before the
  // older "Oars".
  expect(written()).toBe('Gauges!Oars');
});

it('offers the draft again when the assistant has saved a summary', async () => {
  await leave({ '/get-today-summary': { success: true, data: {} }, '/write-summary': { success: true } });
  write('Oars');
  await press('Cancel');
  // Saves past the popup, so no draft is marked as sent and "Oars" must stay on offer.
  await attendanceApi.writeSummary(1, '<p>Gauges</p>');
  cleanup();
  await leave();
  expect(written()).toBe('Gauges');
  await press('Use the draft');
  expect(written()).toBe('Oars');
});

it('knows its own summary again where only the answer was lost, and goes on with what was written since', async () => {
  let submitted = '';
  const answers: Answers = {
    '/get-today-summary': () => ({ success: true, data: { summary_text: submitted } }),
    '/write-summary': () => {
      // The server stores the text and then the connection fails. submit() noted the text as sent
      // beforehand, so the next opening can tell that "Oars" is its own and continue with
      // "OarsBoats" instead of offering a draft.
      submitted = '<p>Oars</p><p><br></p>';
      throw new TypeError('Failed to fetch');
    },
  };
  await leave(answers);
  write('Oars');
  await press('Submit & Check Out');
  write('Boats');
  await press('Cancel');
  cleanup();
  const { asked } = await leave({ ...answers, '/write-summary': { success: true } });
  expect(written()).toBe('OarsBoats');
  await press('Submit & Check Out');
  expect([asked('/write-summary'), isOpen()]).toEqual([1, false]);
});

it('replaces nothing unseen that was submitted on another device while the popup was open', async () => {
  let submitted = '';
  const { asked } = await leave({
    '/get-today-summary': () => ({ success: true, data: { summary_text: submitted } }),
  });
  write('Oars');
  // Changed behind the open popup. The submission must notice it and write nothing; the new
  // todaySummary then remounts the popup by its key, with "Oars" on offer.
  submitted = '<p>From the telephone.</p>';
  await press('Submit & Check Out');
  expect([asked('/write-summary'), written()]).toEqual([0, 'From the telephone.']);
  write('Boats');
  await press('Use the draft');
  expect(written()).toBe('Oars');
  // Goes through now, because the text from the other device has been on show.
  await press('Submit & Check Out');
  expect([asked('/write-summary'), isOpen()]).toEqual([1, false]);
  await press('Leave');
  await press('Use the draft');
  expect(written()).toBe('From the telephone.Boats');
});

it('offers the own words again when a draft of the assistant has taken their place', async () => {
  await leave({
    '/get-today-summary': { success: true, data: {} },
    '/chatbot/session': { session: { id: 7 } },
    '/chatbot/sessions/7/message': { assistant_message: { metadata: { draft_pending: 'Gauges' } } },
  });
  write('Oars');
  await press('Write with Rivive');
  // Nothing was typed during the request, so the document still equals the one before it and the
  // draft may take its place.
  expect(written()).toBe('Gauges');
  await press('Use the draft');
  expect(written()).toBe('Oars');
});

it('offers a draft of the assistant to whoever has written on until it came', async () => {
  await leave({
    '/get-today-summary': { success: true, data: {} },
    '/chatbot/session': { session: { id: 7 } },
    '/chatbot/sessions/7/message': () => {
      // Writing from inside the answer changes the document while the request is under way, so the
      // draft is offered and the text stays.
      write('Boats');
      return { assistant_message: { metadata: { draft_pending: 'Gauges' } } };
    },
  });
  write('Oars');
  await press('Write with Rivive');
  expect(written()).toBe('OarsBoats');
  await press('Use the draft');
  expect(written()).toBe('Gauges');
});

it('replaces no summary that could not be loaded, unless the employee wants to', async () => {
  let answer: object = new Refused(500);
  setLogoutAfterCheckout(true);
  const { asked } = await leave({ '/get-today-summary': () => answer });
  screen.getByText('Couldn’t load today’s summary');
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Submit & Check Out' }).disabled).toBe(true);
  await press('Retry');
  expect(asked('/get-today-summary')).toBe(2);
  answer = { success: true, data: { summary_text: '<p>Gauges</p>' } };
  await press('Retry');
  // Retry runs checkOut and not close(), so the wish to sign out outlives the failed loads.
  expect([written(), takeLogoutAfterCheckout()]).toEqual(['Gauges', true]);
  await press('Cancel');

  answer = new Refused(500);
  await press('Leave');
  await press('Write a new one');
  expect(written()).toBe('');
  write('Oars');
  // The summary can be loaded again by the time of submitting. As nobody has seen it yet, it is
  // shown and not overwritten.
  answer = { success: true, data: { summary_text: '<p>Gauges</p>' } };
  await press('Submit & Check Out');
  expect([asked('/write-summary'), written()]).toEqual([0, 'Gauges']);
  await press('Use the draft');
  expect(written()).toBe('Oars');
});
