/*
 * Runs the invoicing hook against a stubbed `fetch` and checks which requests it makes and what
 * state it ends in. A test sets or removes entries of `answers`, opens a visit with `enter`, calls
 * the actions that this returns, lets pending work finish with `settled`, and then looks at
 * `asked` and `state()`. Calling `enter` again in the same test plays a return to the screen, with
 * localStorage as the visit before left it. The clock is faked, so time passes only when a test
 * moves it, except where a dialog has to be waited for.
 */
import { act, cleanup, fireEvent, renderHook, screen } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { fire } from '../../core/events';
import { sessionStore } from '../../core/session/session';
import type { SessionEmployee } from '../../core/session/types';
import { toast } from '../../core/toast';
import { INVOICING_CACHE_TTL_MS } from './cache';
import { anInvoice } from './fixtures';
import { invoiceFormOf } from './form';
import type { Invoice } from './records';
import { type Invoicing, useInvoicing } from './use-invoicing';

/** Answers by method and path; a path without one is answered by nobody. */
let answers: Record<string, (body: unknown) => unknown>;
/**
 * The requests in the order they were made, as method and the path after `/billing-invoices`.
 * `enter` empties it, so afterwards it holds only what the actions of the test caused.
 */
let asked: string[];

/**
 * The envelope of a good answer. `success: false` in the same place is a refusal, even with status
 * 200.
 */
const ok = (data: unknown) => ({ success: true, data });
/**
 * A ready `Response`, which the stub hands on untouched, so its status reaches the code that
 * asked.
 */
const refused = (message: string, status = 422) => new Response(JSON.stringify({ message }), { status });
/**
 * The one invoice on a page has the number of the page as its id: `invoices: [{ id: 2 }]` proves
 * that page 2 is on show.
 */
const page = (current_page: number, last_page = 3) =>
  ok({ data: [anInvoice({ id: current_page })], current_page, last_page });

/**
 * A promise that the test answers itself, to decide which of several answers comes first or what
 * happens before one does. The executor runs at once, so `answer` is set before it is returned.
 */
function later() {
  let answer!: (value: unknown) => void;
  const promise = new Promise((resolve) => {
    answer = resolve;
  });
  return { promise, answer };
}

beforeEach(() => {
  // The age of the cache is measured in the tests to the millisecond, which needs a clock that
  // stands still.
  vi.useFakeTimers({ now: new Date('2026-03-12T12:00:00Z') });
  asked = [];
  // Made anew for each test, so that a test may delete or replace entries without changing the
  // next one.
  answers = {
    'GET /stats': () => ok({ total: 21, sent: 1, paid: 6, total_earned: '8049.00' }),
    'GET ?page=1': () => page(1),
    'GET ?page=2': () => page(2),
    'GET ?page=3': () => page(3),
    'GET ?page=1&status=paid': () => page(1),
    'GET ?page=2&status=paid': () => page(2),
    'GET ?page=3&status=paid': () => page(3),
    'GET /projects': () => ok([{ id: 42, title: 'River board' }]),
    'GET /7': () => ok(anInvoice()),
  };
  vi.stubGlobal('fetch', async (address: string, { method, body }: RequestInit) => {
    // `PUT …/billing-invoices/7` becomes `PUT /7`. Creating an invoice has nothing after the last
    // word, so its key is `POST ` with a space at the end.
    const question = `${method} ${address.split('/billing-invoices')[1]}`;
    asked.push(question);
    // The handler gets the parsed body, or undefined where there is none. It is awaited, so it may
    // return a promise of `later`.
    const answer = await answers[question]?.(body && JSON.parse(String(body)));
    // A missing entry and a handler that returns undefined both end as a lost connection does in a
    // real `fetch`. In the second case the handler has already run, which lets a test store an
    // invoice and lose the answer.
    if (answer === undefined) throw new TypeError('Failed to fetch');
    return answer instanceof Response ? answer : new Response(JSON.stringify(answer));
  });
  for (const kind of ['success', 'error', 'info'] as const) vi.spyOn(toast, kind).mockReturnValue();
});

afterEach(() => {
  cleanup();
  // Fired after the unmount but while `fetch` is still stubbed, so a request made at once in
  // response would go to the stub.
  fire('workspace:changed');
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.useRealTimers();
  localStorage.clear();
});

/**
 * Moving the clock by 0 ms runs what is due and lets promises go on. Some tests have gone back to
 * real timers by then, where the clock can't be moved, and `act` alone has to do.
 */
const settled = () => act(async () => void (vi.isFakeTimers() && (await vi.advanceTimersByTimeAsync(0))));

/** What is done on the screen shows before the next look at it. */
function doneAtOnce<Action>(action: Action): Action {
  // What `useInvoicing` returns mixes state and actions; the state passes through as it is.
  if (typeof action !== 'function') return action;
  return ((...given: unknown[]) => {
    let result: unknown;
    // The callback returns nothing on purpose: given a promise, `act` would become asynchronous
    // and the change would not show at once.
    act(() => {
      result = action(...given);
    });
    // For an action such as `saveInvoice` this is its promise. Only the part before its first wait
    // ran inside `act`, hence the `settled` after many awaited actions.
    return result;
  }) as Action;
}

/** Opens the screen. `requested` is what that asked the server for. */
async function enter() {
  // An earlier visit of the same test stays mounted beside the new one unless `cleanup` was
  // called.
  asked = [];
  const { result } = renderHook(useInvoicing);
  await settled();
  const requested = asked;
  // A new array, not a shortened one: `requested` still points to the old.
  asked = [];
  const actions = Object.entries(result.current).map(([name, action]) => [name, doneAtOnce(action)]);
  // State values copied here are those of the opening and grow old. `state()` reads the latest
  // render.
  return { ...(Object.fromEntries(actions) as Invoicing), state: () => result.current, requested };
}

describe('the list', () => {
  it('looks for what is sought on every page, once, and shows the chosen page again afterwards', async () => {
    const { changeFilters, clearFilters, state } = await enter();
    changeFilters({ searchQuery: 'INV' });
    await settled();
    // A search needs all three pages, not just the one on show, and puts what it finds on a single
    // page: `lastPage` goes from 3 to 1.
    expect(asked).toEqual(['GET /stats', 'GET ?page=1', 'GET ?page=2', 'GET ?page=3']);
    expect(state()).toMatchObject({ invoices: [{ id: 1 }, { id: 2 }, { id: 3 }], lastPage: 1 });
    changeFilters({ searchQuery: 'INV-0' });
    clearFilters();
    await settled();
    // Still the four requests from before: neither the longer search text nor the clearing asks
    // again, and the first page comes back without a load.
    expect(asked).toHaveLength(4);
    expect(state()).toMatchObject({ invoices: [{ id: 1 }], lastPage: 3 });
  });

  it('asks nothing of the server on a return within half an hour', async () => {
    const first = await enter();
    expect(first.requested).toEqual(['GET /stats', 'GET ?page=1']);
    first.showPage(2);
    await settled();

    // At exactly the full age the kept data still counts as fresh; one millisecond later, below,
    // it is asked for again. The chosen page 2 outlives both returns.
    vi.advanceTimersByTime(INVOICING_CACHE_TTL_MS);
    const second = await enter();
    expect(second.requested).toEqual([]);
    expect(second.state()).toMatchObject({
      stats: { total: 21 },
      invoices: [{ id: 2 }],
      currentPage: 2,
      lastPage: 3,
      listLoad: 'ready',
    });

    vi.advanceTimersByTime(1);
    expect((await enter()).requested).toEqual(['GET /stats', 'GET ?page=2']);
  });

  it('starts one load for a choice that also leads back to the first page, and one for what is looked for on all', async () => {
    const { showPage, toggleStatus, chooseDateRange, changeFilters, state } = await enter();
    showPage(3);
    await settled();
    asked = [];
    // Page 3 is on show, and the new status leads back to page 1. Two separate loads, one for the
    // status and one for the page, would show up here as extra requests.
    toggleStatus('paid');
    await settled();
    expect(asked).toEqual(['GET /stats', 'GET ?page=1&status=paid']);
    expect(state()).toMatchObject({ currentPage: 1, statusFilter: ['paid'] });

    asked = [];
    // Three conditions set in two calls make one load. Of all that is chosen, only the status is
    // in the query; text, amount and dates add no parameter, but every page is fetched.
    changeFilters({ searchQuery: 'river', minAmount: '5' });
    chooseDateRange('month');
    await settled();
    const all = ['GET ?page=1', 'GET ?page=2', 'GET ?page=3'];
    expect(asked).toEqual(['GET /stats', ...all.map((question) => `${question}&status=paid`)]);

    asked = [];
    // Only the final choice is loaded. The second `all` must leave the filter empty and not bring
    // a status back.
    toggleStatus('sent');
    toggleStatus('all');
    toggleStatus('all');
    await settled();
    expect(asked).toEqual(['GET /stats', ...all]);
    expect(state().statusFilter).toEqual([]);
  });

  it('shows the page that was asked for last, whichever answer comes first', async () => {
    const { showPage, state } = await enter();
    const slow = later();
    answers['GET ?page=2'] = () => slow.promise;
    showPage(2);
    expect(state().listLoad).toBe('refreshing');
    showPage(3);
    await settled();
    // Page 2 is answered after page 3 is already shown, and must not take its place.
    slow.answer(page(2));
    await settled();
    expect(state()).toMatchObject({ currentPage: 3, invoices: [{ id: 3 }], listLoad: 'ready' });
  });

  it('says that a page could not be had, and asks for it again', async () => {
    const { showPage, retryList, state } = await enter();
    const answer = answers['GET ?page=2'] as () => unknown;
    // Without an entry the stub fails like a lost connection.
    delete answers['GET ?page=2'];
    showPage(2);
    await settled();
    expect(state().listLoad).toBe('failed');
    // A new visit must not pass the failed page off as ready either.
    expect((await enter()).state().listLoad).toBe('failed');

    answers['GET ?page=2'] = answer;
    retryList();
    await settled();
    expect(state()).toMatchObject({ listLoad: 'ready', invoices: [{ id: 2 }] });
  });

  it('asks again by itself once there is a network', async () => {
    const { 'GET ?page=1': answer } = answers;
    delete answers['GET ?page=1'];
    const { state } = await enter();
    expect(state().listLoad).toBe('failed');
    answers['GET ?page=1'] = answer as () => unknown;
    fire('pusher:resumed', { reason: 'reconnect' });
    // The reload need not start with the event itself, so a second goes by instead of the 0 ms of
    // `settled`.
    await act(() => vi.advanceTimersByTimeAsync(1000));
    expect(state().listLoad).toBe('ready');
  });

  it('goes to the last page when the kept one is gone', async () => {
    localStorage.setItem('invoicing_page', '9');
    // Page 9 is answered, but empty and with 3 as the last page. That is no failure: the visit
    // goes on to page 3 by itself.
    answers['GET ?page=9'] = () => ok({ data: [], current_page: 9, last_page: 3 });
    expect((await enter()).state()).toMatchObject({ currentPage: 3, invoices: [{ id: 3 }] });
  });

  it('reads a status that was kept as plain text', async () => {
    // The bare word is not valid JSON, so a reader that only parses would lose the choice.
    localStorage.setItem('invoicing_filter', 'paid');
    expect((await enter()).requested).toEqual(['GET /stats', 'GET ?page=1&status=paid']);
  });

  it('keeps nothing that was asked for in another workspace', async () => {
    const slow = later();
    answers['GET ?page=1'] = () => slow.promise;
    await enter();
    // The question was put before the change and is answered after it. The late answer must not be
    // stored, or the next workspace would open with invoices of the one before.
    fire('workspace:changed');
    slow.answer(page(1));
    await settled();
    expect(localStorage.getItem('invoicing_invoices')).toBeNull();
  });
});

describe('the editor', () => {
  const tasks = ok({ tasks: [{ id: 911, title: 'Charts', hours: '6.50' }] });

  it('makes lines of the project at the rate that stands there when they arrive', async () => {
    const { openInvoiceCreate, chooseProject, changeInvoiceForm, state } = await enter();
    const slow = later();
    answers['GET /project-time/42'] = () => slow.promise;
    openInvoiceCreate();
    chooseProject(42);
    expect(state().projectTimeLoading).toBe(true);
    // Changed between question and answer: the line must get 68, not the rate that stood there
    // when the project was chosen. The hours stay the text that the server sent.
    changeInvoiceForm({ hourly_rate: '68' });
    slow.answer(tasks);
    await settled();
    expect(state()).toMatchObject({
      projects: [{ title: 'River board' }],
      projectTimeLoading: false,
      form: { items: [{ description: 'Charts', hours: '6.50', rate: '68', task_id: 911 }] },
    });
  });

  it('leaves lines as they are, and the form alone once it is another', async () => {
    const { openInvoiceEdit, openInvoiceCreate, chooseProject, returnToInvoiceList, state } = await enter();
    const slow = later();
    answers['GET /project-time/42'] = () => slow.promise;
    openInvoiceEdit(anInvoice({ project_id: 42 }));
    // Were the project's time asked for on opening, it would arrive here and replace the line that
    // the invoice already has.
    slow.answer(tasks);
    await settled();
    expect(state().form.items).toMatchObject([{ description: 'Workshop' }]);

    returnToInvoiceList();
    openInvoiceCreate();
    chooseProject(42);
    // The project is taken back before its tasks arrive. They must neither add lines nor leave the
    // loading mark on.
    chooseProject(null);
    await settled();
    expect(state()).toMatchObject({ projectTimeLoading: false, form: { items: [] } });
  });

  it('opens with what was being written when its screen was left, until that is given up', async () => {
    const first = await enter();
    first.openInvoiceCreate();
    first.changeInvoiceForm({ to_name: 'Kessock Weir Trust' });
    // Unmounts the screen without asking anything, as going elsewhere in the app does. What was
    // written has to survive this.
    cleanup();
    const { state, leaveEditor } = await enter();
    expect(state()).toMatchObject({ view: 'create', form: { to_name: 'Kessock Weir Trust' } });

    const answer = async (name: string) => {
      // Not awaited, because it ends only once the question is answered, and the click comes after
      // it.
      void leaveEditor();
      fireEvent.click(await screen.findByRole('button', { name }));
      await act(async () => {});
    };
    // `findByRole` waits with timers, which would stand still under the fake clock.
    vi.useRealTimers();
    await answer('Cancel');
    expect(state().view).toBe('create');
    await answer('Discard');
    expect(state().view).toBe('list');
    cleanup();
    // Discarding also gives up the kept draft; otherwise this visit would open in the editor
    // again.
    expect((await enter()).state().view).toBe('list');
  });

  it('saves, and shows the first page anew', async () => {
    const { showPage, openInvoiceEdit, changeInvoiceForm, saveInvoice, state } = await enter();
    showPage(3);
    await settled();
    asked = [];
    // A 204 has no body, so a save must count as done without any JSON to read.
    const take = vi.fn(() => new Response(null, { status: 204 }));
    answers['PUT /7'] = take;
    openInvoiceEdit(anInvoice());
    changeInvoiceForm({ to_name: 'Tarnfield' });
    await saveInvoice();
    await settled();
    // The form holds the rate as text, while the request carries it as a number.
    expect(take).toHaveBeenCalledWith(expect.objectContaining({ to_name: 'Tarnfield', hourly_rate: 72 }));
    expect(toast.success).toHaveBeenCalledWith('Invoice updated');
    // The invoice is read again right before it is written, to notice changes made elsewhere.
    // Afterwards the list starts from page 1, although page 3 was on show.
    expect(asked).toEqual(['GET /projects', 'GET /7', 'PUT /7', 'GET /stats', 'GET ?page=1']);
    expect(state()).toMatchObject({ view: 'list', currentPage: 1, saving: false, form: { to_name: '' } });
  });

  it.each([1, 3])('shows no list without the invoice that was saved from page %i', async (from) => {
    const { showPage, openInvoiceEdit, saveInvoice, state, retryList } = await enter();
    showPage(from);
    await settled();
    const { 'GET ?page=1': answer } = answers;
    // The save itself works, but the reload after it fails. Page 1 was loaded earlier in both
    // cases, and showing that copy would hide the invoice just saved; an empty, failed list is
    // right until the retry.
    answers['PUT /7'] = () => {
      delete answers['GET ?page=1'];
      return ok(null);
    };
    openInvoiceEdit(anInvoice());
    await saveInvoice();
    await settled();
    expect(state()).toMatchObject({ view: 'list', listLoad: 'failed', invoices: [] });
    answers['GET ?page=1'] = answer as () => unknown;
    retryList();
    await settled();
    expect(state()).toMatchObject({ listLoad: 'ready', invoices: [{ id: 1 }] });
  });

  it('replaces nothing unseen that was changed on another device meanwhile', async () => {
    const { openInvoiceEdit, changeInvoiceForm, saveInvoice, state } = await enter();
    const take = vi.fn((_: unknown) => ok(null));
    answers['PUT /7'] = take;
    const items = [{ description: 'Workshop', hours: '3.00', rate: '72.00' }];
    const notes = 'The gauge went up the river from Kessock Weir to Ardle Bridge';
    const there = ok(anInvoice({ notes: `${notes} by train`, to_address: 'Kiln Lane', items }));
    // The first save can't find out whether the invoice changed, so it must send nothing.
    answers['GET /7'] = () => refused('Out of order', 503);
    openInvoiceEdit(anInvoice({ notes }));
    const lines = state().form.items.map((line) => ({ ...line, description: 'Workshops' }));
    // Three fields are touched here. Notes and lines were changed there too, the name was not, and
    // the address was changed only there.
    changeInvoiceForm({ notes: `${notes} in a boat`, to_name: 'Tarnfield', items: lines });
    await saveInvoice();
    answers['GET /7'] = () => there;
    await saveInvoice();
    // The same text once more is no change, so the fault still stands when it is looked at below.
    changeInvoiceForm({ notes: `${notes} in a boat` });
    // Only what would be written over is named: the notes, cut to the part that differs, and the
    // lines, with `3.00` hours shown as 3. The name and the address collide with nothing.
    const replaced = expect.stringContaining('“…by train”, “Workshop (3 h at $72)”');
    expect([take.mock.calls.length, state().fault?.text]).toEqual([0, replaced]);
    // Having told what it replaces, the next save goes through. It sends the notes from here and
    // the address from there.
    await saveInvoice();
    expect(take.mock.lastCall?.[0]).toMatchObject({
      notes: `${notes} in a boat`,
      to_name: 'Tarnfield',
      to_address: 'Kiln Lane',
    });
  });

  it('shows what was saved after its visit in the next one', async () => {
    const { openInvoiceEdit, saveInvoice } = await enter();
    const slow = later();
    answers['PUT /7'] = () => slow.promise;
    openInvoiceEdit(anInvoice());
    // Not awaited: the answer comes only when the second visit is open.
    void saveInvoice();
    const { state } = await enter();
    slow.answer(ok(null));
    await settled();
    // `enter` has emptied the list, so these two are the reload that the late answer causes in the
    // new visit.
    expect(asked).toEqual(['GET /stats', 'GET ?page=1']);
    expect(state().listLoad).toBe('ready');
  });

  it.each([
    ['with a status', refused('The recipient is unknown.')],
    ['in a good answer', { success: false, message: 'The recipient is unknown.' }],
  ])('keeps what was written when the server refuses it %s', async (_, answer) => {
    const { openInvoiceEdit, saveInvoice, state } = await enter();
    // Both kinds of refusal must end alike, with the server's own words in the message. The case
    // has one `Response`, whose body can be read only once, so it serves a single save.
    answers['PUT /7'] = () => answer;
    openInvoiceEdit(anInvoice());
    await saveInvoice();
    expect(toast.error).toHaveBeenCalledWith('Error', 'The recipient is unknown.');
    expect(state()).toMatchObject({ view: 'create', saving: false, form: { to_name: /Ardle/ } });
  });

  it('is sent once, also where the answer is lost and the page begins anew before it is sent again', async () => {
    const kept: Invoice[] = [];
    let isCut = false;
    answers['GET ?page=1'] = () => (isCut ? undefined : ok({ data: kept }));
    const written = { ...invoiceFormOf(anInvoice()), to_name: 'Tarnfield' };
    // Stores the invoice and returns nothing, which the stub turns into a lost connection: the
    // server has it, but the sender can't know. Ids count up from 7, so the second one gets 8.
    const take = vi.fn((body: unknown) => {
      kept.unshift(anInvoice({ ...(body as object), id: 7 + kept.length, total: '180.00' }));
    });
    answers['POST '] = take;
    const first = await enter();
    first.openInvoiceCreate();
    first.changeInvoiceForm(written);
    await first.saveInvoice();
    // The answer was lost, yet the invoice is found in the list and so counts as sent.
    expect(toast.success).toHaveBeenCalledWith('Invoice submitted to company');

    // The same content again, on purpose. Number 7 looks just like it but was there before, so
    // this has to become an invoice of its own.
    first.openInvoiceCreate();
    first.changeInvoiceForm(written);
    answers['POST '] = (body) => {
      take(body);
      // From here the list fails as well, so there is no way to see whether the invoice arrived.
      isCut = true;
    };
    await first.saveInvoice();
    expect(toast.error).toHaveBeenCalledWith('Error', 'Network error. Please check your connection.');
    isCut = false;
    // The second visit finds its invoice as number 8 and changes it. Two posts in all, for two
    // invoices.
    const change = vi.fn(() => ok(null));
    answers['PUT /8'] = change;
    const second = await enter();
    second.changeInvoiceForm({ notes: 'By bus.' });
    await second.saveInvoice();
    expect(take).toHaveBeenCalledTimes(2);
    expect(change).toHaveBeenCalledWith(expect.objectContaining({ notes: 'By bus.' }));
  });

  it('is sent once, also where the window was closed before the answer came', async () => {
    const kept: Invoice[] = [];
    answers['GET ?page=1'] = () => ok({ data: kept });
    answers['POST '] = (body) => {
      kept.push(anInvoice({ ...(body as object), total: '180.00' }));
      // Never answered, as for a window that closes in the meantime. Only what was kept before the
      // answer can tell the next visit that something was sent.
      return new Promise(() => {});
    };
    const first = await enter();
    first.openInvoiceCreate();
    first.changeInvoiceForm({ ...invoiceFormOf(anInvoice()), to_name: 'Tarnfield' });
    void first.saveInvoice();
    await settled();

    answers['PUT /7'] = () => ok(null);
    const second = await enter();
    await second.saveInvoice();
    expect(asked).toContain('PUT /7');
    expect(kept).toHaveLength(1);
  });

  it.each([
    ['no answer came', undefined],
    ['the server was out of order', refused('', 504)],
  ])('is not taken for another one just like it where %s', async (_, answer) => {
    const written = { ...invoiceFormOf(anInvoice()), to_name: 'Tarnfield' };
    const alike = anInvoice({ id: 7, to_name: 'Tarnfield', total: '180.00' });
    // The invoice that looks the same is in the list before anything is sent, which is what tells
    // it apart from one that arrived.
    answers['GET ?page=1'] = () => ok({ data: [alike] });
    const { openInvoiceCreate, changeInvoiceForm, saveInvoice, state } = await enter();
    openInvoiceCreate();
    changeInvoiceForm(written);
    answers['POST '] = () => answer;
    await saveInvoice();
    expect(toast.success).not.toHaveBeenCalled();
    expect(state()).toMatchObject({ view: 'create', form: written });

    const take = vi.fn(() => ok(null));
    answers['POST '] = take;
    await saveInvoice();
    expect(take).toHaveBeenCalledOnce();
    // Sending again makes a new invoice; a `PUT /7` would have overwritten the other one.
    expect(asked).not.toContain('PUT /7');
  });

  it.each([
    ['a new one', null, 'POST '],
    ['a change', anInvoice(), 'PUT /7'],
  ])(
    'stays open for what was written while it was sent, as a change to it: %s',
    async (_, invoice, request) => {
      const { openInvoiceCreate, openInvoiceEdit, changeInvoiceForm, saveInvoice, state } = await enter();
      const kept: Invoice[] = invoice ? [invoice] : [];
      answers['GET ?page=1'] = () => ok({ data: kept });
      // The single record has an address that the list lacks. It is untouched here, so it must not
      // hold up the save.
      answers['GET /7'] = () => ok({ ...kept[0], to_address: 'Kiln Lane' });
      if (invoice) openInvoiceEdit(invoice);
      else openInvoiceCreate();
      changeInvoiceForm({ ...invoiceFormOf(anInvoice()), notes: 'By bus' });
      const slow = later();
      // The server stores the body as it was sent, `By bus`, only when the test lets it answer.
      // What is typed in between is not in it.
      answers[request] = (body) =>
        slow.promise.then(() => {
          kept[0] = anInvoice({ ...(body as object), id: 7, total: '180.00' });
          return ok(null);
        });
      const isSaved = saveInvoice();
      await settled();
      changeInvoiceForm({ notes: 'By bus or boat' });
      slow.answer(null);
      await act(() => isSaved);
      // The saved invoice becomes the one being edited, also where it was new, while the form
      // keeps the later notes.
      expect(state()).toMatchObject({
        view: 'create',
        saving: false,
        editingInvoice: { id: 7, notes: 'By bus' },
      });

      const change = vi.fn((_: unknown) => ok(null));
      answers['PUT /7'] = change;
      // A `PUT` in both cases: posting the new one a second time would double it.
      await saveInvoice();
      expect(change.mock.lastCall?.[0]).toMatchObject({ notes: 'By bus or boat' });
      expect(state().view).toBe('list');
    },
  );

  it('is left only once it is answered, and then not by itself where it is refused', async () => {
    const slow = later();
    answers['PUT /7'] = () => slow.promise;
    const { openInvoiceEdit, changeInvoiceForm, saveInvoice, leaveEditor, state } = await enter();
    openInvoiceEdit(anInvoice());
    changeInvoiceForm({ notes: 'By bus.' });
    void saveInvoice();
    // Asked for while the save is under way, so it has to wait for the answer. A success would
    // need no question; the refusal does, since the notes are then still unsaved.
    void leaveEditor();
    slow.answer(refused('The recipient is unknown.'));
    vi.useRealTimers();
    fireEvent.click(await screen.findByRole('button', { name: 'Cancel' }));
    expect(state()).toMatchObject({ view: 'create', saving: false, form: { notes: 'By bus.' } });
  });

  it('waits at its own company while another one is written elsewhere', async () => {
    const writeAt = async (company_id: number, to_name: string) => {
      sessionStore.setState({ employee: { id: 1, company_id } as SessionEmployee });
      const { openInvoiceCreate, changeInvoiceForm, state } = await enter();
      // Read before anything is written: this is what the company's own earlier draft left in the
      // form.
      const found = state().form.to_name;
      openInvoiceCreate();
      changeInvoiceForm({ to_name });
      cleanup();
      return found;
    };
    expect(await writeAt(1, 'Tarnfield')).toBe('');
    expect(await writeAt(2, 'Godavari')).toBe('');
    // The draft of company 1 is still there although company 2 was written for in between, so
    // there is one for each company and not one for the last.
    expect(await writeAt(1, '')).toBe('Tarnfield');
    expect(await writeAt(2, '')).toBe('Godavari');
  });

  it('does not touch the next invoice when the one before is saved late', async () => {
    const { openInvoiceEdit, openInvoiceCreate, returnToInvoiceList, changeInvoiceForm, saveInvoice, state } =
      await enter();
    const slow = later();
    answers['PUT /7'] = () => slow.promise;
    openInvoiceEdit(anInvoice());
    void saveInvoice();
    returnToInvoiceList();
    openInvoiceCreate();
    changeInvoiceForm({ to_name: 'Kessock Weir Trust' });
    // The save belongs to an editor that was left. Its success must not close the new one or empty
    // its form.
    slow.answer(ok(null));
    await settled();
    expect(state()).toMatchObject({ view: 'create', form: { to_name: 'Kessock Weir Trust' } });
  });
});

describe('a written invoice', () => {
  it('shows the full record only while it is the one on show', async () => {
    const { openInvoiceDetail, state } = await enter();
    const slow = later();
    answers['GET /7'] = () => slow.promise;
    answers['GET /8'] = () => ok(anInvoice({ id: 8, notes: 'Full' }));
    openInvoiceDetail(anInvoice());
    openInvoiceDetail(anInvoice({ id: 8 }));
    // Invoice 7 is answered last, when 8 is on show, and must not replace it.
    slow.answer(ok(anInvoice()));
    await settled();
    expect(state().selectedInvoice).toMatchObject({ id: 8, notes: 'Full' });
  });

  it('stays, with its question, when it could not be deleted', async () => {
    const { requestInvoiceDelete, cancelInvoiceDelete, confirmInvoiceDelete, state } = await enter();
    const slow = later();
    answers['DELETE /7'] = () => slow.promise;
    requestInvoiceDelete(7);
    const deletion = confirmInvoiceDelete();
    // While the deletion runs, cancelling leaves the question open and a second confirmation sends
    // nothing: one `DELETE` is all that goes out.
    cancelInvoiceDelete();
    void confirmInvoiceDelete();
    expect(asked).toEqual(['DELETE /7']);
    slow.answer(refused('', 500));
    await deletion;
    // The refusal has an empty message, so a fixed sentence stands in for it.
    expect(toast.error).toHaveBeenCalledWith('Failed to delete', 'Could not delete invoice.');
    expect(state()).toMatchObject({ deleting: false, deleteConfirmId: 7 });

    answers['DELETE /7'] = () => ok(null);
    await confirmInvoiceDelete();
    expect(toast.success).toHaveBeenCalledWith('Invoice deleted');
    expect(state().deleteConfirmId).toBeNull();
  });

  it('is said to be saved only when it was', async () => {
    const { downloadInvoicePdf } = await enter();
    // No entry answers the request for the file, so it ends as a lost connection and no success
    // may be announced.
    await downloadInvoicePdf(anInvoice());
    expect(toast.error).toHaveBeenCalledWith(
      'Download failed',
      'Network error. Please check your connection.',
    );
    expect(toast.success).not.toHaveBeenCalled();
  });
});

it('writes no body into the log', async () => {
  const written = (['log', 'error'] as const).map((kind) => vi.spyOn(console, kind).mockReturnValue());
  const { openInvoiceEdit, saveInvoice } = await enter();
  answers['PUT /7'] = () => refused('The bank of account 4471 0293 is unknown.');
  openInvoiceEdit(anInvoice());
  await saveInvoice();
  const lines = written.flatMap(({ mock }) => mock.calls.map((values) => JSON.stringify(values)));
  // The request has to be in the log. Without this check, a log that was not written at all would
  // pass the next one.
  expect(lines.join('\n')).toContain('PUT /employee/billing-invoices/7');
  expect(lines.join('\n')).not.toContain('4471');
});
