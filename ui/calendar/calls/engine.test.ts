/*
 * Drives a real `CallEngine` through whole calls, with the server replaced at `fetch` and the
 * audio at `joinVoice`. A test sets what the server answers, acts as the employee or passes in
 * events of the server and of the audio, then compares the state with the requests in `asked`.
 * Time is faked, so ringing, the wait for company and the display of an ended call pass at once.
 * `engine`, `voice` and `answers` are shared and set anew before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { toast } from '../../core/toast';
import { CallEngine } from './engine';
import { ChannelLine } from './line';
import type { JoinVoice, VoiceEvents } from './voice';

/**
 * `vi.mock` is moved above the imports, so the function that its factory uses must be hoisted too.
 */
const { join } = vi.hoisted(() => ({ join: vi.fn() }));
vi.mock('./voice', () => ({ joinVoice: join }));

const ME = 101;
/**
 * As long as `RING_MS`, so the ringing ends after 45 seconds whether the engine takes the server's
 * time or its own.
 */
const soon = () => new Date(Date.now() + 45_000).toISOString();
const person = (employee_id: number, status = 'ringing') => ({
  employee_id,
  name: `P${employee_id}`,
  status,
});
const token = { app_id: '', channel: 'call_7', token: 'direct:x', uid: ME };
const ringing = () => ({ id: 7, status: 'ringing', ring_expires_at: soon(), participants: [person(ME)] });

/** What the server answers, by the end of the path; a number refuses. */
let answers: Record<string, () => unknown>;
/**
 * Paths of the POST requests, in order; a request that only reads is not listed.
 */
const asked: string[] = [];
let engine: CallEngine;
/** The latest stay in the audio. */
let voice: { events: VoiceEvents; muted: boolean; setMuted(muted: boolean): void; leave(): Promise<void> };
const left = vi.fn();

const state = () => engine.state.getState();
const pass = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);
/**
 * `startCall` throws again after it has told the employee, so the failure becomes a value that a
 * test can await.
 */
const call = (...calleeIds: number[]) =>
  engine.startCall({ calleeIds, peerName: 'Owen' }).catch(() => 'failed');
const incoming = (ring_expires_at = soon()) => ({
  call_id: 7,
  ring_expires_at,
  initiator: { id: 103, name: 'Owen' },
  participants: [person(103, 'joined'), person(ME)],
});

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(toast, 'error').mockReturnValue(undefined as never);
  asked.length = 0;
  // The first key that ends the path wins: `/calls/5/answer` gets the answer of `/answer`. A path
  // without a key, such as `/calls/7/end`, succeeds with no data.
  answers = {
    '/calls': () => ({ call: ringing(), token }),
    '/answer': () => ({ token, call: ringing() }),
    '/token': () => ({ token }),
    '/7': () => ({ call: ringing() }),
  };
  vi.stubGlobal('fetch', async (address: string, { method }: RequestInit) => {
    const path = address.slice(address.indexOf('/calls'));
    // Noted before the answer is sought, so a request that then fails counts as well.
    if (method === 'POST') asked.push(path);
    const key = Object.keys(answers).find((end) => path.endsWith(end)) ?? '';
    const data = await answers[key]?.();
    return typeof data === 'number'
      ? Response.json({ message: 'No' }, { status: data })
      : Response.json({ data });
  });
  // Reads the mute state at the moment of joining, and puts the newest stay in `voice`, so after a
  // reconnection the tests speak to the new one.
  join.mockImplementation(async (...[, events, isMuted]: Parameters<JoinVoice>) => {
    voice = {
      events,
      muted: isMuted(),
      setMuted: (now) => {
        voice.muted = now;
      },
      leave: async () => left(),
    };
    return voice;
  });
  engine = new CallEngine(new ChannelLine());
  // Without its own number the engine would count this employee among the others in the roster.
  engine.self = { employeeId: ME };
});
afterEach(() => {
  fire('workspace:changed');
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.clearAllMocks();
});

test('a call is answered, lasts, and shows for a moment how it ended', async () => {
  await call(103);
  expect(state()).toMatchObject({ phase: 'outgoing', callId: 7, peerName: 'Owen' });
  engine.answered({ call_id: 7, answered_by_employee_id: 103 });
  // Ends the time alone, which would otherwise end the call after 30 seconds, well before the 62
  // of this test.
  voice.events.onRemoteAudio(103, 1);
  await pass(62_000);
  expect(state()).toMatchObject({ phase: 'active', elapsedSeconds: 62 });
  engine.ended({ call_id: 7, end_reason: 'callee_hangup', duration_seconds: 62 });
  expect(state()).toMatchObject({ phase: 'ended', endedDurationSeconds: 62 });
  expect(left).toHaveBeenCalledOnce();
  await pass(5000);
  expect(state().phase).toBe('idle');
  // The server itself told of the end, so no request to end the call goes back.
  expect(asked).toEqual(['/calls']);
});

test('what ends while the server or the microphone is waited for is ended there too', async () => {
  let answer = (_: unknown) => {};
  answers['/calls'] = () => new Promise((resolve) => (answer = resolve));
  const first = call(103);
  await pass();
  // The call has no number yet, so nothing can be ended at the server until its answer brings one.
  engine.hangUp();
  answer({ call: ringing(), token });
  await first;
  expect([state().phase, asked]).toEqual(['idle', ['/calls', '/calls/7/end']]);
  expect(join).not.toHaveBeenCalled();

  answers['/calls'] = () => ({ call: ringing(), token });
  join.mockImplementation(() => new Promise((resolve) => (answer = resolve)));
  const second = call(103);
  // Lets the engine get as far as the join, which stays open until `answer` is called.
  await pass();
  engine.ended({ call_id: 7 });
  answer({ leave: left });
  await second;
  // The stay that arrives late is left at once. The phase is `ended`, not `idle`, because the
  // event hands over an end, even one without a reason.
  expect([state().phase, left.mock.calls.length]).toEqual(['ended', 1]);
});

// The third column is when the ringing expires. If that is past, the server is asked before
// anything rings; otherwise the call rings first and is then checked. A refusal other than 404
// proves nothing, so the call rings on.
test.each<[string, () => unknown, string | undefined, string]>([
  ['it still rings', () => ({ call: ringing() }), undefined, 'incoming'],
  ['it was cancelled', () => ({ call: { ...ringing(), status: 'cancelled' } }), undefined, 'idle'],
  ['it is gone', () => 404, undefined, 'idle'],
  ['the server is out of order', () => 422, undefined, 'incoming'],
  ['this clock is ahead', () => ({ call: ringing() }), '2020-01-01T00:00:00Z', 'incoming'],
  ['it is long over', () => ({ call: { status: 'missed' } }), '2020-01-01T00:00:00Z', 'idle'],
])('somebody calls, and %s', async (_, answer, expires, phase) => {
  answers['/7'] = answer;
  await engine.ring(incoming(expires));
  expect(state().phase).toBe(phase);
  engine.declineCall();
  // The event can come twice.
  await engine.ring(incoming());
  expect(state().phase).toBe('idle');
});

// This employee's own call is number 7, and the lower number wins: 5 makes it give way, 8 does
// not. The fourth column adds participants, the last lists the requests after `/calls`.
test.each<[string, number, number, ReturnType<typeof incoming>['participants'], string[]]>([
  ['whoever called later answers the earlier call', 5, 103, [], ['/calls/7/end', '/calls/5/answer']],
  ['whoever called earlier waits for the answer', 8, 103, [], []],
  ['but nobody is answered who was not called', 5, 105, [], []],
  ['nor a group', 5, 103, [person(105)], []],
])('two call each other: %s', async (_, call_id, caller, others, requests) => {
  answers['/calls'] = () => ({ call: { ...ringing(), participants: [person(103), person(ME)] }, token });
  const event = () => ({
    ...incoming(),
    call_id,
    initiator: { id: caller, name: 'Owen' },
    participants: [person(caller, 'joined'), person(ME), ...others],
  });
  // An early event finds a call without a number, so it is only remembered, and `startCall`
  // settles the matter at its end. A late one is settled by the event itself.
  for (const isEarly of [true, false]) {
    asked.length = 0;
    engine = new CallEngine(new ChannelLine());
    engine.self = { employeeId: ME };
    const started = call(103);
    // Before its own call is made, and once it rings.
    if (!isEarly) await started;
    // Muting must outlast the change from one call to the other, which begins with a fresh state.
    engine.toggleMute();
    void engine.ring(event());
    await started;
    await pass();
    expect(asked).toEqual(['/calls', ...requests]);
    expect(state()).toMatchObject({ phase: requests.length ? 'active' : 'outgoing', muted: true });
    expect(voice.muted).toBe(true);
  }
});

// Only the employee's own number stops the ringing; a colleague's merely changes the roster.
test.each([
  ['on another device or in another tab', ME, 'idle'],
  ['by a colleague of the same group', 105, 'incoming'],
])('a call that rings is answered %s', async (_, by, phase) => {
  await engine.ring(incoming());
  engine.answered({ call_id: 7, answered_by_employee_id: by });
  expect(state().phase).toBe(phase);
});

test('a call that is declined elsewhere goes away without a word, also while others of a group still ring', async () => {
  await engine.ring(incoming());
  engine.ended({ call_id: 7, end_reason: 'callee_rejected' });
  expect(state().phase).toBe('idle');

  // Two engines stand for two tabs. The one that is told only stops ringing, so the server gets a
  // single rejection.
  const tab = new CallEngine(new ChannelLine());
  engine = new CallEngine(new ChannelLine());
  tab.tellDeclined = (id) => engine.declined(id);
  await Promise.all([tab, engine].map((one) => one.ring(incoming())));
  tab.declineCall();
  expect(state().phase).toBe('idle');
  expect(asked).toEqual(['/calls/7/reject']);
});

test('of a group each who answers is in the call, and who does not has missed it', async () => {
  answers['/calls'] = () => ({
    call: { ...ringing(), participants: [103, 105, 106, ME].map((id) => person(id)) },
    token,
  });
  await call(103, 105, 106);
  for (const by of [103, 105]) engine.answered({ call_id: 7, answered_by_employee_id: by });
  voice.events.onRemoteAudio(103, 2);
  // The ringing time runs out while the call is active: it goes on, and only 106, who still rings,
  // is marked as missed.
  await pass(45_000);
  expect(state().roster.map(({ status }) => status)).toEqual(['joined', 'joined', 'missed']);
});

test('who joins a group sees who never came, and a page that leaves while it rings ends no call', async () => {
  const others = [person(103, 'joined'), person(105), person(ME)];
  answers['/answer'] = () => ({ token, call: { ...ringing(), participants: others } });
  await engine.ring({ ...incoming(), participants: others });
  // While a call comes in, leaving the page sends nothing, as the employee may answer elsewhere.
  engine.leavePage();
  await engine.acceptCall();
  voice.events.onRemoteAudio(103, 1);
  expect(state().roster.map(({ status }) => status)).toEqual(['joined', 'ringing']);
  await pass(45_000);
  expect(state()).toMatchObject({ phase: 'active', roster: [{ status: 'joined' }, { status: 'missed' }] });
  expect(asked).toEqual(['/calls/7/answer']);
});

test('nobody stays in a call alone', async () => {
  await engine.ring(incoming());
  await engine.acceptCall();
  await pass(29_000);
  expect(state().phase).toBe('active');
  // The limit is checked each second and must be exceeded: at 30 seconds the call still stands, at
  // 31 it ends.
  await pass(3000);
  expect(state()).toMatchObject({ phase: 'ended', endReason: 'token_failure' });

  // Its end was told while there was no connection.
  await call(103);
  // Word of a muted microphone also proves that somebody is there, so the 60 seconds below do not
  // end the call.
  voice.events.onRemoteMuted(103, true);
  engine.answered({ call_id: 7, answered_by_employee_id: 103 });
  await pass(60_000);
  answers['/7'] = () => ({ call: { ...ringing(), status: 'completed' } });
  await engine.lookAgain();
  expect(state()).toMatchObject({ phase: 'ended', endReason: 'hangup' });
});

test('a call that is taken back without a network stops ringing once there is one', async () => {
  await call(103);
  answers['/end'] = () => Promise.reject(new TypeError('Failed to fetch'));
  engine.hangUp();
  await pass(10_000);
  answers['/end'] = () => ({});
  // Attempts made without a network are in the list too, so only what follows is compared: one
  // request, and none after it has succeeded.
  const before = asked.length;
  await pass(10_000);
  expect(asked.slice(before)).toEqual(['/calls/7/end']);
});

test('a lost connection is joined again, as muted as before', async () => {
  await call(103);
  voice.events.onRemoteAudio(103, 1);
  engine.toggleMute();
  expect(voice.muted).toBe(true);
  voice.events.onDisconnected();
  // No time needs to pass; this only lets the leaving, the new token and the second join finish.
  await pass();
  expect(left).toHaveBeenCalledOnce();
  expect(join).toHaveBeenCalledTimes(2);
  expect([voice.muted, state().muted, state().phase]).toEqual([true, true, 'active']);
  // Nobody remains, so the engine hangs up and tells the server itself.
  voice.events.onRemoteLeft(103, 0);
  expect(state()).toMatchObject({ phase: 'ended', endReason: 'hangup' });
  expect(asked.at(-1)).toBe('/calls/7/end');
});

test('a call that cannot begin says why, and leaves nothing behind', async () => {
  // Without anybody to call it stops before any request, which is why `asked` holds a single
  // `/calls` below.
  await call();
  join.mockRejectedValue(new DOMException('Permission denied', 'NotAllowedError'));
  expect(await call(103)).toBe('failed');
  expect(vi.mocked(toast.error).mock.calls).toEqual([
    ['Call failed', 'There is nobody to call in this conversation.'],
    ['Call failed', 'Allow Rivive to use the microphone, then try again.'],
  ]);
  // The server had made the call before the microphone was refused, so it has to be ended there.
  // The employee has read the reason in the message, so the state goes straight to `idle`.
  expect([state().phase, asked]).toEqual(['idle', ['/calls', '/calls/7/end']]);
});
