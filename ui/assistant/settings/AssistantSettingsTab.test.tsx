/*
 * Exercises the assistant's settings page as an employee uses it, mostly through the rendered tab
 * and its labels, and checks the stores beneath it. The cases cover number formats, half-written
 * text, instructions that change in two places, sending to the server, documents, and the lists
 * that follow the assistant. Requests go to serve, and localStorage carries settings and drafts
 * from one mount to the next within a test. Tests that store an authToken are those in which the
 * account on the server matters.
 */
import { fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { fire } from '../../core/events';
import { networkManager } from '../../core/network';
import { OFFLINE_TEXT } from '../../core/request';
import { countUnsentWork } from '../../core/session';
import { Refused, serve } from '../../core/session/fixtures';
import { toast } from '../../core/toast';
import { accountIsKnown } from '../backend/sync';
import { recordAnswerFeedback, recordAssistantAction } from '../core/actions';
import { readAssistantSettings, saveAssistantSettings, unsentSettings } from '../core/settings';
import { recordUsage } from '../core/usage';
import { addKnowledgeDocument, listKnowledgeDocuments } from '../knowledge';
import { AssistantSettingsTab } from './AssistantSettingsTab';
import { addFiles } from './add-files';
import { formatTokenCount, formatUsd, formatWordCount } from './formats';

// Toasts are replaced by spies, so the tests read title and text from the calls and not from the
// screen.
vi.mock('../../core/toast', () => ({ toast: { success: vi.fn(), error: vi.fn() } }));

beforeEach(() => {
  vi.clearAllMocks();
  // Starts each test with a server that has no answers of its own; a test that needs some calls
  // serve again.
  serve({});
});
afterEach(() => {
  vi.unstubAllGlobals();
  localStorage.clear();
});

/**
 * Narrows queries to the section under a heading, since several sections have rows, list items and
 * similar words.
 */
const section = (name: string) => {
  const found = screen.getByRole('heading', { name }).closest('section');
  if (!found) throw new Error(`no section ${name}`);
  return within(found);
};
const press = (name: string) => userEvent.click(screen.getByRole('button', { name }));
const fileOf = (name: string) => new File(['20 days.'], name);

// The pairs sit on the borders between units. 999,949 still rounds to 999.9k, while 999,950 would
// round to 1000.0k and so moves on to 1.00M. Likewise, a cost under one cent is not shown as zero.
// The word count takes a text, so the small functions build one with that many words.
it.each([
  [formatTokenCount, 999, '999'],
  [formatTokenCount, 1000, '1.0k'],
  [formatTokenCount, 999_949, '999.9k'],
  [formatTokenCount, 999_950, '1.00M'],
  [formatUsd, 0, '$0.00'],
  [formatUsd, 0.0099, '< $0.01'],
  [formatUsd, 1.5, '$1.50'],
  [(count: number) => formatWordCount('a '.repeat(count)), 300, '1k words'],
  [(count: number) => formatWordCount('a '.repeat(count)), 2340, '2.3k words'],
])('%o writes %d as %s', (format, value, text) => expect(format(value)).toBe(text));

it('keeps what is switched and written, up to the limit', async () => {
  render(<AssistantSettingsTab />);
  await userEvent.click(screen.getByRole('switch', { name: 'Daily briefing' }));
  const field = screen.getByLabelText('Custom instructions');
  await userEvent.click(field);
  // The paste is 100 characters over the limit, and the counter and the saved text both stop at
  // 1500.
  await userEvent.paste('x'.repeat(1600));
  expect(screen.getByText('1500/1500')).toBeTruthy();
  await press('Save');
  expect(readAssistantSettings()).toEqual({
    customInstructions: 'x'.repeat(1500),
    memoryEnabled: true,
    workDataEnabled: true,
    dailyBriefing: false,
    chatAgent: true,
  });
  // The saved text now equals the one in the field, which leaves nothing to save.
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Save' }).disabled).toBe(true);
});

it('has what was written there and not saved again after anything that leads away', async () => {
  const { unmount } = render(<AssistantSettingsTab />);
  await userEvent.type(screen.getByLabelText('Custom instructions'), 'Be brief.');
  await press('Paste text');
  await userEvent.type(screen.getByLabelText('Document text'), '20 days.');
  // Neither form was saved, so what the second render shows can only come from the kept drafts.
  unmount();
  render(<AssistantSettingsTab />);
  // The next word is none of its title.
  expect(document.activeElement).toBe(document.body);
  const written = (label: string) => screen.getByLabelText<HTMLTextAreaElement>(label).value;
  expect([written('Custom instructions'), written('Document text')]).toEqual(['Be brief.', '20 days.']);
  // Whoever closes and opens it again means that one, and not the instructions above it.
  await press('Paste text');
  await press('Paste text');
  // The title is empty and the text is begun, so the focus goes to the text and not to the first
  // field.
  expect(document.activeElement).toBe(screen.getByLabelText('Document text'));
  await press('Save');
  await userEvent.type(screen.getByLabelText('Title'), 'Leave');
  await press('Add');
  // Saving and adding both drop their drafts, or they would still count as unsent work.
  expect([readAssistantSettings().customInstructions, countUnsentWork()]).toEqual(['Be brief.', 0]);
});

// The draft begins from "Be brief.", and then another text is saved past the form. The first
// "Save" must only show the conflict; the choice decides which text stays.
it.each([
  ['Keep mine', 'Be brief. Use tables.'],
  ['Take the other', 'Answer in French.'],
])('replaces instructions that were saved elsewhere only once asked: "%s"', async (choice, kept) => {
  const save = (customInstructions: string) =>
    saveAssistantSettings({ ...readAssistantSettings(), customInstructions });
  save('Be brief.');
  render(<AssistantSettingsTab />);
  const field = screen.getByLabelText<HTMLTextAreaElement>('Custom instructions');
  await userEvent.type(field, ' Use tables.');
  // Written straight to the store, as another tab would do. The page isn't told, and finds out
  // when "Save" reads the settings again.
  save('Answer in French.');
  await press('Save');
  expect(readAssistantSettings().customInstructions).toBe('Answer in French.');
  expect(screen.getByLabelText('The other text').textContent).toContain('Answer in French.');
  await press(choice);
  // After either choice the field and the store hold the same text, so nothing is left to save.
  expect([field.value, readAssistantSettings().customInstructions]).toEqual([kept, kept]);
  expect(screen.queryByLabelText('The other text')).toBeNull();
});

it('knows what is saved on another device, before and while somebody writes', async () => {
  localStorage.setItem('authToken', '1|first');
  // Read anew at each bootstrap request, so assigning to it later acts as a save on another
  // device.
  let custom_instructions: string | null = null;
  serve({ '/ai/bootstrap': () => ({ status: true, data: { settings: { custom_instructions } } }) });
  render(<AssistantSettingsTab />);
  // Lets the first answer, which has no instructions, arrive before the server's text changes.
  await accountIsKnown();
  custom_instructions = 'Answer in French.';
  const field = screen.getByLabelText<HTMLTextAreaElement>('Custom instructions');
  // The focus alone makes the page ask the server again. Nothing is typed yet, so the field simply
  // takes the new text.
  await userEvent.click(field);
  await waitFor(() => expect(field.value).toBe('Answer in French.'));
  await userEvent.type(field, ' Be brief.');
  custom_instructions = 'Answer in Greek.';
  // The draft was begun from the French text and the server now has the Greek one, so saving stops
  // and shows it.
  await press('Save');
  expect((await screen.findByLabelText('The other text')).textContent).toContain('Answer in Greek.');
  expect(readAssistantSettings().customInstructions).toBe('Answer in Greek.');
  await press('Keep mine');
  expect(readAssistantSettings().customInstructions).toBe('Answer in French. Be brief.');
});

it('leaves instructions unsaved without a connection: others may have been saved elsewhere', async () => {
  render(<AssistantSettingsTab />);
  const field = screen.getByLabelText<HTMLTextAreaElement>('Custom instructions');
  await userEvent.type(field, 'Be brief.');
  networkManager.state.setState(false);
  await press('Save');
  networkManager.state.setState(true);
  expect(vi.mocked(toast.error).mock.calls).toEqual([["Couldn't save", OFFLINE_TEXT]]);
  // The draft stays in the field and the store stays empty, so a second press is enough once the
  // connection is back.
  expect([field.value, readAssistantSettings().customInstructions]).toEqual(['Be brief.', '']);
  await press('Save');
  await waitFor(() => expect(readAssistantSettings().customInstructions).toBe('Be brief.'));
});

it('sends soon again what the server did not get: much later it would replace what was written elsewhere', async () => {
  localStorage.setItem('authToken', '1|first');
  let answer: unknown = new Refused(503);
  serve({ '/ai/settings': () => answer });
  // Done under real timers, before the clock is replaced, so that only the sending of the settings
  // depends on the fake one.
  await accountIsKnown(0);
  vi.useFakeTimers();
  // Registered at once, so real timers come back for the next test even when an expectation here
  // fails.
  onTestFinished(() => void vi.useRealTimers());
  saveAssistantSettings({ ...readAssistantSettings(), customInstructions: 'Be brief.' });
  await vi.advanceTimersByTimeAsync(9000);
  // After nine seconds of 503 answers the setting is still marked as unsent.
  expect(unsentSettings()).toEqual(['customInstructions']);
  answer = undefined;
  // Nothing else is saved or pressed in this time: the waiting setting has to go out on its own.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(unsentSettings()).toEqual([]);
});

// A 422 refuses both changes, but they end differently. The written text would be lost work, so it
// stays although the server has null; the switch goes back to the server's true.
it('keeps instructions that the server refuses, and takes no refused switch for its own', async () => {
  localStorage.setItem('authToken', '1|first');
  const settings = { custom_instructions: null, daily_briefing: true };
  serve({
    '/ai/settings': () => new Refused(422),
    '/ai/bootstrap': () => ({ status: true, data: { settings } }),
  });
  await accountIsKnown(0);
  saveAssistantSettings({
    ...readAssistantSettings(),
    customInstructions: 'Be brief.',
    dailyBriefing: false,
  });
  // Asks the server again, which is when its answer is laid over the refused changes.
  await accountIsKnown(0);
  expect(readAssistantSettings()).toMatchObject({ customInstructions: 'Be brief.', dailyBriefing: true });
});

it('adds the files that it can read, and names the one that it cannot', async () => {
  render(<AssistantSettingsTab />);
  const files = ['Leave.txt', 'setup.exe', 'Travel.md'].map(fileOf);
  // Sets the files directly on the hidden input. Its accept list only guides the file picker, so a
  // file of another type can still reach the handler.
  fireEvent.change(screen.getByLabelText('Documents'), { target: { files } });
  await screen.findByText('Travel');
  expect(listKnowledgeDocuments().map(({ title }) => title)).toEqual(['Leave', 'Travel']);
  expect(toast.success).toHaveBeenCalledTimes(2);
  // One refused file in the middle doesn't stop the next: Travel.md is added after setup.exe has
  // failed.
  expect(vi.mocked(toast.error).mock.calls).toEqual([
    ["Couldn't add document", expect.stringMatching(/^setup\.exe: add a/)],
  ]);
  // The button has this name again only when no file is left to read.
  await screen.findByRole('button', { name: 'Add files' });
});

it('adds no file to the company that the employee goes to meanwhile', async () => {
  const adding = addFiles([fileOf('Leave.txt'), fileOf('Travel.md')]);
  // Fired after adding has begun and before it is awaited, so the files are still under way when
  // the company changes. They are dropped quietly, without an error.
  fire('workspace:changed');
  await adding;
  expect(listKnowledgeDocuments()).toEqual([]);
  expect(toast.error).not.toHaveBeenCalled();
});

it('asks before it removes a document or the log', async () => {
  addKnowledgeDocument('Leave', '20 days.');
  recordAssistantAction({ id: '1', tool: 'create_task', preview: 'Pay', status: 'done', source: 'gpt' });
  render(<AssistantSettingsTab />);
  // Each line has the button on the page, the button in the dialog, and the text that stands there
  // once the list is empty.
  for (const [button, action, rest] of [
    ['Remove Leave', 'Remove', 'No documents yet.'],
    ['Clear', 'Clear', /^Nothing yet/],
  ] as const) {
    await press(button);
    await press('Cancel');
    expect(screen.queryByText(rest)).toBeNull();
    await press(button);
    // Looks inside the dialog, because "Clear" is also the name of the button on the page behind
    // it.
    await userEvent.click(within(screen.getByRole('alertdialog')).getByRole('button', { name: action }));
    await screen.findByText(rest);
  }
});

it('follows what the assistant does', async () => {
  render(<AssistantSettingsTab />);
  const usage = section('Usage (this device)');
  expect(usage.getAllByText('$0.00')).toHaveLength(3);
  expect(usage.queryByRole('table')).toBeNull();

  // Recorded after the render, so the new numbers prove that the open page follows the log.
  recordUsage('gpt-5', { input: 1_000_000, cached: 0, output: 0 });
  expect(await usage.findAllByText('1 request ·')).toHaveLength(3);
  expect(usage.getAllByText('1.00M tokens')).toHaveLength(3);
  expect(usage.getAllByRole('row')).toHaveLength(2);

  const entry = { preview: 'Pay', source: 'team-chat', requestedBy: 'Hana' } as const;
  recordAssistantAction({ ...entry, id: '1', tool: 'create_task', status: 'done', result: 'Made it' });
  // This tool has no title, so the row falls back to its stored name.
  recordAssistantAction({ ...entry, id: '2', tool: 'gone', status: 'error', result: 'No answer' });
  const log = section('What Rivive has done');
  await waitFor(() => expect(log.getAllByRole('row')).toHaveLength(3));
  // Skips the header row. The entry recorded last comes first.
  const [, failed, done] = log.getAllByRole('row').map(({ textContent }) => textContent);
  expect(failed).toMatch(/gonePayTeam chatasked by HanaFailedNo answer$/);
  // "Made it" is missing from the row, because a done entry does not show its result.
  expect(done).toMatch(/Create taskPayTeam chatasked by HanaDone$/);

  // The votes at 1 and 3 are the ones down, and number 1 has an empty question, which gets words
  // in its place.
  for (const [n, vote] of (['up', 'down', 'up', 'down'] as const).entries())
    recordAnswerFeedback({ messageId: `${n}`, vote, question: n === 1 ? '' : `Question ${n}`, answer: '' });
  const feedback = section('Your feedback');
  await waitFor(() => expect(feedback.getAllByRole('listitem')).toHaveLength(2));
  // Drops the time after the dot, which depends on when the test runs.
  const questions = feedback.getAllByRole('listitem').map(({ textContent }) => textContent?.split(' · ')[0]);
  expect(questions).toEqual(['“Question 3”', '“(no question)”']);
});
