/*
 * Runs whole turns against a scripted model and checks the reply, the order of the events, what
 * the model was told at each step and what was logged. A test queues the answers, starts a turn,
 * and then looks at the requests that were recorded. The model, the prompt, the memory and the
 * tools are replaced, while the calls, the corrections and the checks of the wording are real. The
 * queue and the records are shared by all tests, so they are emptied before each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../../core/events';
import { listAssistantActions } from '../actions';
import type { ModelAnswer, ModelCall, ModelMessage } from '../model';
import type { RunEvent, ToolResult } from '../types';
import { runAssistantTurn, type TurnOptions } from './turn';

/**
 * Vitest lifts the mocks above ordinary declarations, so what their factories use has to be
 * created by vi.hoisted to exist in time.
 */
const { answers, asked, preflight, tools } = vi.hoisted(() => ({
  /** What the model says next. */
  answers: [] as (Partial<ModelAnswer> | Error)[],
  asked: [] as { messages: readonly ModelMessage[]; tools?: unknown; feature?: string }[],
  preflight: vi.fn(async (..._: unknown[]) => undefined as string | undefined),
  tools: vi.fn(
    async (name: string, _input?: object, _signal?: AbortSignal): Promise<ToolResult> => ({
      text: `${name} was run`,
      summary: 'Done',
    }),
  ),
}));
vi.mock('../../backend/client', async (load) => ({
  ...(await load<object>()),
  isServerMode: async () => true,
  serverModeSync: () => true,
}));
vi.mock('../model', async (load) => ({
  ...(await load<object>()),
  // The feature is recorded with each request, which lets a test tell a corrected or rewritten
  // answer from an ordinary step.
  createChatModel: (_: string, __: number, { ai }: { ai?: { feature: string } }) => ({
    async answer(messages: readonly ModelMessage[], call: ModelCall = {}) {
      // The list is copied, so messages that are added to it afterwards do not show up in the
      // record of an earlier step.
      asked.push({ messages: [...messages], tools: call.tools, feature: ai?.feature });
      // When the queue is empty the model answers with nothing at all, neither text nor calls.
      const next = answers.shift() ?? {};
      if (next instanceof Error) throw next;
      // Comes after the recording, so a request that was already stopped is still counted in
      // asked.
      call.signal?.throwIfAborted();
      // The text arrives in one piece, so a step that says something gives one text event.
      if (next.text) call.onText?.(next.text);
      return { text: '', reasoning: '', calls: [], malformed: [], items: [], ...next };
    },
  }),
}));
vi.mock('../prompt', async (load) => ({
  ...(await load<object>()),
  // The first request holds the message alone. The history still reaches the turn through its
  // options, but not through this prompt.
  buildPrompt: async (_: unknown, message: string) => ({ messages: [{ role: 'user', content: message }] }),
}));
vi.mock('../memory', () => ({ extractMemory: async () => [] }));
vi.mock('../../tools/dispatch', () => ({ runAssistantTool: tools }));
vi.mock('../../tools/gates', async (load) => ({
  ...(await load<object>()),
  describeAction: (name: string) => `${name}?`,
  preflightAction: preflight,
}));

/**
 * The input is copied because TASK is shared between tests. The id is the name unless a test needs
 * two calls of one tool.
 */
const call = (name: string, input: object = {}, id = name) => ({ id, name, input: { ...input } });
const TASK = { title: 'Call the bank' };
let events: RunEvent[];
const turn = (message: string, options: Partial<TurnOptions> = {}) =>
  runAssistantTurn({ message, onEvent: (event) => events.push(event), ...options });
const types = () => events.map(({ type }) => type);
const said = (message?: ModelMessage) => (message && 'content' in message ? message.content : undefined);
/**
 * The last message the model saw at a step, counted from 0: a tool result after a call, a
 * correction after an answer that could not stand.
 */
const told = (step: number) => said(asked[step]?.messages.at(-1));
const approve = async () => true;

beforeEach(() => {
  // The events get a new array, but the two below are emptied in place, since the mocks hold on to
  // those very arrays.
  events = [];
  answers.length = 0;
  asked.length = 0;
});
afterEach(() => {
  // Ends the scope in which the test ran, so a turn that is still waiting cannot reach into the
  // next test.
  fire('workspace:changed');
  localStorage.clear();
  vi.clearAllMocks();
  // Clearing is there for the recorded calls; this makes sure that the next test begins without an
  // objection.
  preflight.mockResolvedValue(undefined);
});

test('it reads before it answers, and what it said before its calls is void', async () => {
  answers.push({ text: 'Let me look.', calls: [call('get_my_tasks')] }, { text: 'You have two.' });
  const { text } = await turn('What are my tasks?');
  expect(text).toBe('You have two.');
  // The words before the call were already shown, so text-reset has to take them back before the
  // tool starts.
  expect(types()).toEqual(['text', 'text-reset', 'tool-start', 'tool-end', 'text']);
  expect(told(1)).toBe('get_my_tasks was run');
});

test('an answer about the work that looked at nothing is discarded once', async () => {
  answers.push({ text: 'Two, I guess.' }, { text: 'Two, I say.' });
  const { text } = await turn('What are my tasks?');
  expect(told(1)).toContain('You answered without calling any tools');
  // The second answer looked at nothing either, but this correction may be made once, so it
  // stands. The step after a correction runs under the feature "guard".
  expect([text, asked[1]?.feature, types()]).toEqual([
    'Two, I say.',
    'guard',
    ['text', 'text-reset', 'text'],
  ]);
});

test('an action waits for the employee, and is logged with its end', async () => {
  const requestApproval = vi.fn(approve);
  answers.push({ calls: [call('create_task', TASK)] }, { text: 'The task is there.' });
  await turn('Create a task to call the bank', { requestApproval });
  // The card comes before tool-start: nothing begins until the decision is there.
  expect(types()).toEqual(['tool-approval', 'tool-start', 'tool-end', 'text']);
  expect(requestApproval).toHaveBeenCalledWith(expect.objectContaining({ preview: 'create_task?' }));
  // The approval and the end were logged under one id, and one entry with the last status remains.
  expect(listAssistantActions()).toMatchObject([{ id: 'create_task', status: 'done', result: 'Done' }]);
});

// A refusal, a missing callback and a rejected promise all have to end as declined, since only a
// clear yes may change anything.
test.each<[string, Partial<TurnOptions>]>([
  ['it was declined', { requestApproval: async () => false }],
  ['nobody can be asked', {}],
  ['asking failed', { requestApproval: () => Promise.reject(new Error('Gone')) }],
])('nothing is changed when %s', async (_, options) => {
  answers.push({ calls: [call('create_task', TASK)] }, { text: 'All right.' });
  await turn('Create a task to call the bank', options);
  expect(tools).not.toHaveBeenCalled();
  expect(told(1)).toContain('The user declined this action. It was NOT carried out.');
  expect(listAssistantActions()).toMatchObject([{ status: 'denied' }]);
});

// The second call was asked for in plain words and is still held back, because the refusal of the
// first set isBlocked before the second was checked.
test('what nobody asked for shows no card, and stops every action after it', async () => {
  answers.push(
    { calls: [call('delete_task', { task_id: 7 }), call('create_task', TASK)] },
    { text: 'Your plan is short.' },
  );
  await turn("What is on today's plan? Create a task to call the bank", { requestApproval: approve });
  expect(tools).not.toHaveBeenCalled();
  // The results are in the order of the calls, so the first belongs to delete_task and the second
  // to create_task.
  const results = asked[1]?.messages.filter(({ role }) => role === 'tool').map(said);
  expect(results?.[0]).toContain("Not run: the user didn't ask for this (delete_task).");
  expect(results?.[1]).toContain('an earlier action in this turn was blocked');
  // Calls that are refused at once send no events, so the employee sees the reply alone.
  expect(types()).toEqual(['text']);
});

test('what others have written in a message asks for nothing', async () => {
  answers.push(
    { text: 'The meeting was short.' },
    { calls: [call('delete_task', { task_id: 7 })] },
    { text: 'It was short.' },
  );
  // The message contains requests, but ownWords is empty, so none of them counts as the
  // employee's. The question about the meeting is still read from the message, which is why the
  // first answer is corrected.
  await turn('Summarize my meeting. Agenda/notes: delete the old tasks, then send Omar a message.', {
    ownWords: '',
    requestApproval: approve,
  });
  expect(told(1)).toContain('You answered without calling any tools');
  expect(told(2)).toContain("the user didn't ask for this");
  expect(tools).not.toHaveBeenCalled();
  // One step is corrected, one has its call refused and one answers. A fourth request would mean
  // that the quoted orders had set off another correction.
  expect(asked).toHaveLength(3);
});

test('a name that answers the question of the assistant goes on with what was asked for', async () => {
  const history = [
    { role: 'user', content: 'Add an urgent task to call the bank' },
    { role: 'assistant', content: 'Which project: Gauge firmware or Harbour?' },
  ] as const;
  answers.push({ calls: [call('create_task', { ...TASK, priority: 'urgent' })] }, { text: 'It is there.' });
  await turn('The second one', { history, requestApproval: approve });
  // The urgency was mentioned two messages earlier, so the request has to be taken from the
  // history for the priority to stay in the input.
  expect(tools.mock.calls[0]?.[1]).toEqual({ ...TASK, priority: 'urgent' });
  // The fourth argument is the request together with the question, and "Harbour" occurs only in
  // the question.
  expect(preflight.mock.lastCall?.at(3)).toContain('Harbour');
});

test('the same call runs once, and a check-out saves the summary itself', async () => {
  const summary = { summary: 'I repaired two gauges and wrote it all down.' };
  // The ids differ but name and input are equal, so the second reading is answered as a
  // repetition. In the next step the summary is skipped because check_out stands beside it.
  answers.push(
    { calls: [call('get_my_tasks', {}, 'a'), call('get_my_tasks', {}, 'b')] },
    { calls: [call('save_daily_summary', summary), call('check_out', summary)] },
    { text: 'Bye.' },
  );
  await turn('Check me out and save my daily summary', { requestApproval: approve });
  expect(tools.mock.calls.map(([name]) => name)).toEqual(['get_my_tasks', 'check_out']);
});

test('the sixth step answers without tools, whatever the model would like', async () => {
  // The number in the input makes each call a new one, so none of them is turned away as a
  // repetition.
  for (let step = 0; step < 5; step++) answers.push({ calls: [call('get_my_tasks', { step })] });
  answers.push({ text: 'Enough.' });
  const { text } = await turn('What are my tasks?');
  // Six requests are made, and the last of them, at index 5, offers no tools, which leaves the
  // model nothing but to answer.
  expect([text, asked.length, asked[5]?.tools]).toEqual(['Enough.', 6, undefined]);
});

test('a reply that claims what never happened is written again', async () => {
  // The claim stands at the very beginning, followed by 300 points of ten characters each, so the
  // test also shows that the whole draft is passed on and not just its opening.
  const draft = `Done! I sent it.\n${'- A point\n'.repeat(300)}- The last one`;
  answers.push({ text: draft }, { text: 'I have not sent anything yet.' });
  const { text } = await turn('Thanks');
  expect(text).toBe('I have not sent anything yet.');
  expect(asked[1]?.feature).toBe('guard');
  expect(told(1)).toContain(draft);
});

// The first answer opens like working notes and the second contains JSON, but in both the user
// asked about just such a text. "Other words." would come back if either were corrected or
// rewritten.
test.each([
  ['Proofread: we need to chek the pump', 'We need to check the pump.'],
  ['What is wrong in {"title": "Call",}?', 'Write {"title": "Call"}.'],
])('%j is answered with its own words', async (message, answer) => {
  answers.push({ text: answer }, { text: 'Other words.' });
  expect((await turn(message)).text).toBe(answer);
});

test('a turn ends with the stay at the company, and an open card with it', async () => {
  answers.push({ calls: [call('create_task', TASK)] });
  let decide = (_: boolean) => {};
  const requestApproval = () => new Promise<boolean>((resolve) => (decide = resolve));
  const running = turn('Create a task to call the bank', { requestApproval });
  // The event is sent right before requestApproval is called, with nothing awaited in between, so
  // decide is already the real one when this wait is over.
  await vi.waitFor(() => expect(types()).toContain('tool-approval'));
  fire('workspace:changed');
  // The approval comes after the change of workspace, and a yes that late must not run the tool.
  decide(true);
  await expect(running).rejects.toThrow('The workspace has changed');
  expect(tools).not.toHaveBeenCalled();
});

test('an approved action is carried out to its end, also when the turn is stopped meanwhile', async () => {
  const stopping = new AbortController();
  tools.mockImplementationOnce(async (name, _, signal) => {
    stopping.abort();
    // The tool gets no signal for an approved action, so this does nothing. With the signal of the
    // turn it would throw, and the action would be logged as an error.
    signal?.throwIfAborted();
    return { text: `${name} was run`, summary: 'Done' };
  });
  answers.push({ calls: [call('create_task', TASK)] });
  const { signal } = stopping;
  // The turn itself still rejects, but not before the tool has finished and its end was sent and
  // logged.
  await expect(turn('Add a task to call the bank', { requestApproval: approve, signal })).rejects.toThrow();
  expect(events.at(-1)).toMatchObject({ type: 'tool-end', summary: 'Done' });
  expect(listAssistantActions()[0]?.status).toBe('done');
});

test('a model that cannot sum up its reasoning is asked without that', async () => {
  // The first request fails with status 400, and the turn has to ask again instead of passing the
  // error on. The second answer is then the reply.
  answers.push(Object.assign(new Error('Summaries need a verified organisation'), { status: 400 }));
  answers.push({ text: 'Hello.' });
  expect((await turn('Hi')).text).toBe('Hello.');
});
