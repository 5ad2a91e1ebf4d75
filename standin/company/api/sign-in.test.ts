/*
 * Checks signing in, choosing a workspace, moving to another device and resetting a password by
 * sending requests to a test company. Whether a token still works is tested by asking for /profile
 * with it: 200 means it opens the workspace, 401 that it does not. The controls on server stand in
 * for waiting and for a mailbox, as they move the clock and hand over the last mailed code.
 */
import { expect, test } from 'vitest';
import { DEVICE, INES, JOOST, PASSWORD, testCompany } from '../testing';

const server = testCompany();
const { ask, signIn } = server;

/**
 * more is spread last, so a test can replace the password or the device_id while the rest stays
 * valid.
 */
const signInAs = (email: string, more: object = {}) =>
  ask('POST', '/login', { email, password: PASSWORD, ...DEVICE, ...more });

test('a sign-in leads to the home workspace, and a switch gives a token of its own beside the first', async () => {
  const { body } = await signInAs(INES);
  expect(body).toMatchObject({
    success: true,
    token: expect.stringMatching(/^\d+\|\w+$/),
    requires_workspace_selection: false,
    employee: { id: 101, company_id: 12 },
    device: { session_id: expect.any(Number) },
  });

  // The switch is asked for with the first token and answers with a second one.
  const entered = await ask('POST', '/workspace/switch', { workspace_id: 31 }, body.token);
  expect(entered.body.data).toMatchObject({
    workspace: { name: 'Godavari Rivers' },
    user: { id: 203, company_id: 31 },
  });
  // Both tokens are tried after the switch. The first must still lead to company 12 with its own
  // shift, which shows that the switch neither moved nor ended it.
  for (const [token, company, zone] of [
    [entered.body.data.token, 31, 'Asia/Kolkata'],
    [body.token, 12, 'Europe/London'],
  ]) {
    const { data } = (await ask('GET', '/profile', undefined, token)).body;
    expect([data.employee.company_id, data.shifts[0].time_zone]).toEqual([company, zone]);
  }
});

test('whoever must choose a workspace first gets a token that opens nothing else', async () => {
  const { body } = await signInAs('chidi.nwosu@tarnfield.com');
  expect(body).toMatchObject({ requires_workspace_selection: true, employee: { company_id: null } });
  // This token belongs to a session without an employee, so /profile refuses it although
  // /workspace/select accepts it.
  expect((await ask('GET', '/profile', undefined, body.token)).status).toBe(401);
  // A refused choice must not use up the token: the same one selects workspace 12 right after.
  // Only the token from that answer opens /profile.
  const refused = await ask('POST', '/workspace/select', { workspace_id: 31 }, body.token);
  expect(refused).toMatchObject({ status: 403, body: { message: expect.stringContaining('suspended') } });
  const chosen = await ask('POST', '/workspace/select', { workspace_id: 12 }, body.token);
  expect((await ask('GET', '/profile', undefined, chosen.body.data.token)).status).toBe(200);
});

// Columns are the case, the address, overrides for the request, the status and the error_code,
// where undefined means the answer carries none. The disabled account uses the right password,
// because its 403 comes only after the password has been accepted.
test.each([
  ['a wrong password', INES, { password: 'kessock' }, 401, undefined],
  ['an unknown address', 'nobody@tarnfield.com', {}, 401, undefined],
  ['a missing password', INES, { password: '' }, 422, undefined],
  ['a disabled account', 'piers.aldous@tarnfield.com', {}, 403, 'ACCOUNT_DISABLED'],
])('%s is refused', async (_, email, more, status, code) => {
  const answer = await signInAs(email, more);
  expect(answer).toMatchObject({ status, body: { success: false, message: expect.any(String) } });
  expect(answer.body.error_code).toBe(code);
  expect(answer.body.token).toBeUndefined();
});

test('the tenth wrong password in a minute closes the door for a minute', async () => {
  for (let attempt = 0; attempt < 10; attempt++) await signInAs(INES, { password: 'guess' });
  // Even the right password gets 429 here, since failures are counted before the password is
  // compared.
  expect((await signInAs(INES)).status).toBe(429);
  // Sign-in counts only failures less than a minute old, so 61 seconds puts all ten outside that
  // window.
  await server.controls.moveClock(61_000);
  expect((await signInAs(INES)).status).toBe(200);
});

test('a second device takes over with the mailed code, and the first one is signed out', async () => {
  // Relies on the test company having this person signed in on another device already, the one
  // named in active_session.
  const conflict = await signInAs(JOOST);
  expect(conflict).toMatchObject({
    status: 409,
    body: {
      error_code: 'DEVICE_CONFLICT',
      active_session: { platform_label: 'Windows', device_name: 'KILN-LANE-04' },
    },
  });
  const code = await server.controls.lastCode(JOOST);
  const takeOver = (otp: unknown, more: object = {}) =>
    ask('POST', '/login/force-other-device', {
      email: JOOST,
      password: PASSWORD,
      ...DEVICE,
      challenge_token: conflict.body.challenge_token,
      otp,
      ...more,
    });

  // The mailed code is random, so the wrong one is picked to differ from it in every run.
  const wrong = code === '000000' ? '111111' : '000000';
  // These three refusals must leave the challenge usable, as the right code still works after
  // them. Only the wrong code costs an attempt: device and challenge are checked before the code.
  expect((await takeOver(wrong)).body.error_code).toBe('OTP_INVALID');
  expect((await takeOver(code, { device_id: 'another' })).body.error_code).toBe('CHALLENGE_DEVICE_MISMATCH');
  expect((await takeOver(code, { challenge_token: 'made up' })).body.error_code).toBe('CHALLENGE_INVALID');
  const { body } = await takeOver(code);
  expect(body).toMatchObject({ success: true, employee: { id: 109 } });
  // A successful takeover deletes its challenge, so repeating the same request fails even with the
  // right code.
  expect((await takeOver(code)).body.error_code).toBe('CHALLENGE_INVALID');

  // A further device takes over in turn, which must end the session opened above: its token gets
  // 401 at the end.
  const elsewhere = await signInAs(JOOST, { device_id: 'another' });
  await ask('POST', '/login/force-other-device', {
    email: JOOST,
    password: PASSWORD,
    ...DEVICE,
    device_id: 'another',
    challenge_token: elsewhere.body.challenge_token,
    otp: await server.controls.lastCode(JOOST),
  });
  expect((await ask('GET', '/profile', undefined, body.token)).status).toBe(401);
});

test('the mailed code runs out with time and with wrong attempts', async () => {
  // Each call signs in anew and so gets a fresh challenge with all its attempts. Only the last
  // error_code is returned.
  const takeOver = async (minutesLater: number, attempts: number) => {
    const { challenge_token } = (await signInAs(JOOST)).body;
    await server.controls.moveClock(minutesLater * 60_000);
    const body = { email: JOOST, password: PASSWORD, ...DEVICE, challenge_token, otp: 'wrong' };
    const codes: string[] = [];
    for (let attempt = 0; attempt < attempts; attempt++)
      codes.push((await ask('POST', '/login/force-other-device', body)).body.error_code);
    return codes.at(-1);
  };
  // The first five wrong codes answer OTP_INVALID and use up the attempts, so the sixth is the
  // first to get this code.
  expect(await takeOver(0, 6)).toBe('OTP_ATTEMPTS_EXCEEDED');
  // Ten minutes is exactly the lifetime of a code, and a code counts as expired at that very
  // moment.
  expect(await takeOver(10, 1)).toBe('OTP_EXPIRED');
});

test('a sign-in link works once', async () => {
  const { handoff_token } = await server.controls.handoff(INES);
  // Both calls send the same hand-off token, and the first one removes it from the records.
  const follow = () => ask('POST', '/login/handoff', { handoff_token, ...DEVICE });
  expect((await follow()).body.employee.id).toBe(101);
  expect((await follow()).status).toBe(401);
});

test('a forgotten password is replaced with the mailed code, and the old sessions end', async () => {
  // Opened before the reset, so that the 401 from /profile further down shows the reset has ended
  // it.
  const token = await signIn();
  await ask('POST', '/forgot-password', { email: INES });
  const reset = (password: string, otp: unknown) =>
    ask('POST', '/reset-password', { email: INES, otp, password, password_confirmation: password });
  const code = await server.controls.lastCode(INES);
  // Neither a password that breaks the rules nor a wrong code uses up the mailed one: the third
  // request succeeds with the same code.
  expect((await reset('short', code)).body.errors.password).toHaveLength(2);
  expect((await reset('upper-tarn-4', 'wrong')).body.errors.otp).toHaveLength(1);
  expect((await reset('upper-tarn-4', code)).status).toBe(200);
  expect((await ask('GET', '/profile', undefined, token)).status).toBe(401);
  expect((await signInAs(INES)).status).toBe(401);
  expect((await signInAs(INES, { password: 'upper-tarn-4' })).status).toBe(200);
});
