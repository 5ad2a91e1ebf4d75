/** Signing in with a password or a hand-off link, and taking over from another device with the mailed code. */
import { randomBytes, randomInt } from 'node:crypto';
import { type Device, type Employee, known, type Person, type Records, type Session } from '../records';
import { type Body, type Context, type Endpoints, Refusal, texts } from '../server/endpoints';
import { minutesAfter } from '../time';

/**
 * Sets the expiry of a challenge, the wording of the mail and otp_expires_in together, so the
 * three cannot drift apart.
 */
const CODE_MINUTES = 10;
const CODE_ATTEMPTS = 5;
const FAILURES_A_MINUTE = 10;

export const REALTIME_APP = { app_key: '74a1f0c2d95be8360b17', app_cluster: 'local' };

export const CHAT_SETTINGS = {
  image_size_limit_mb: 10,
  video_size_limit_mb: 100,
  file_size_limit_mb: 50,
  voice_size_limit_mb: 10,
  pdf_size_limit_mb: 20,
  profile_picture_size_limit_mb: 10,
};

/**
 * A platform that is not listed here is shown under its raw key.
 */
const PLATFORMS: Record<string, string> = {
  desktop_windows: 'Windows',
  desktop_macos: 'macOS',
  web: 'the web',
};

/**
 * The upper bound is exclusive, so numbers run from 0 to 999999, and padding keeps six digits: 42
 * becomes '000042'. The code stays a string because takeOver compares it strictly with the text
 * that was sent.
 */
export const newCode = () => String(randomInt(1_000_000)).padStart(6, '0');
/**
 * Twenty random bytes written as 40 hex characters, used for tokens and challenges.
 */
export const newSecret = () => randomBytes(20).toString('hex');

/** A token for one workspace of a session, or for none yet. */
export function issueToken(records: Records, session: Session, employee: Employee | null): string {
  // The prefix comes from the counter that also numbers sessions and other records. The whole
  // string, prefix included, is the key under which the token is found again.
  const token = `${++records.lastId}|${newSecret()}`;
  records.tokens.set(token, { session, employee });
  return token;
}

/**
 * Disabled employments are included; begin lists them with is_disabled set.
 */
export const employmentsOf = (records: Records, person: Person) =>
  records.employees.filter((employee) => employee.person === person.id);

/** The signed-in employee as sign-in, selection and profile give it. */
export const employeeRecord = (person: Person, employee: Employee | null) => ({
  id: employee?.id ?? person.id,
  name: person.name,
  email: person.email,
  role: employee?.role ?? 'employee',
  status: person.status,
  company_id: employee?.workspace ?? null,
  workspace_user_id: person.id,
});

function deviceOf(body: Body): Device {
  const { platform } = texts(body, 'platform');
  // Without a device_id the platform serves as the id. Sign-in and takeover compare devices by
  // this id alone, so the model is only for display.
  return { id: `${body.device_id ?? platform}`, platform, model: `${body.device_model ?? ''}` };
}

/**
 * Counts failures per address, known or not, and gives the same 401 for an unknown address and a
 * wrong password, so the answer does not reveal which it was. A successful sign-in leaves the
 * earlier failures standing until they age out.
 */
function personWithPassword({ records, body, now }: Context): Person {
  const { email, password } = texts(body, 'email', 'password');
  const address = email.trim().toLowerCase();
  const failures = (records.failedSignIns.get(address) ?? []).filter((at) => at > minutesAfter(now, -1));
  // Tested before the password, so the right one is refused too. A request refused here is not
  // recorded, so further tries do not prolong the wait.
  if (failures.length >= FAILURES_A_MINUTE)
    throw new Refusal(429, 'Too many login attempts. Please try again in a minute.');
  // Only the typed address is trimmed and put in lower case, so stored addresses must be in lower
  // case to be found.
  const person = records.people.find((candidate) => candidate.email === address);
  if (person?.password === password) return person;
  records.failedSignIns.set(address, [...failures, now]);
  throw new Refusal(401, 'The email or password is incorrect.');
}

function begin({ records }: Context, person: Person, device: Device): object {
  const session: Session = { id: ++records.lastId, person: person.id, device };
  const employments = employmentsOf(records, person);
  // Without an employment in the home workspace this is null. The token then belongs to no
  // workspace, and requires_workspace_selection tells the client to choose one.
  const home = employments.find((employee) => employee.workspace === person.home) ?? null;
  return {
    success: true,
    message: 'Login successful',
    token: issueToken(records, session, home),
    requires_workspace_selection: !home,
    employee: employeeRecord(person, home),
    pusher: REALTIME_APP,
    device: { platform: device.platform, session_id: session.id },
    chat_settings: CHAT_SETTINGS,
    workspaces: employments.map((employee) => ({
      workspace_id: employee.workspace,
      workspace_name: known(records.workspaces, employee.workspace).name,
      workspace_logo: known(records.workspaces, employee.workspace).logo,
      status: 'active',
      is_disabled: employee.disabledReason !== null,
      disabled_reason: employee.disabledReason,
      joined_at: '2024-03-04 08:00:00',
      employee: {
        id: employee.id,
        name: person.name,
        role: employee.role,
        department: employee.department,
        designation: employee.designation,
        profile_image: person.picture,
      },
    })),
  };
}

/**
 * Shared by password and hand-off sign-in, once each has established who the person is. It either
 * begins a session or mails a code and throws a 409, leaving the session on the other device
 * untouched until takeOver succeeds.
 */
function signInOrChallenge(context: Context, person: Person): object {
  const { records, now, body } = context;
  if (person.status === 'disabled')
    throw new Refusal(
      403,
      'Your account has been disabled. Please contact your HR department or company administrator.',
      { error_code: 'ACCOUNT_DISABLED' },
    );
  const device = deviceOf(body);
  // Any token of this person from a different device counts as being signed in elsewhere. Signing
  // in again on the same device never leads to a challenge.
  const elsewhere = [...records.tokens.values()].find(
    ({ session }) => session.person === person.id && session.device.id !== device.id,
  );
  if (!person.oneDevice || !elsewhere) return begin(context, person, device);

  const code = newCode();
  const challenge = newSecret();
  // Person and device are stored with the code, because takeOver accepts it only for that person
  // on that device.
  records.challenges.set(challenge, {
    person: person.id,
    device,
    code,
    expires: minutesAfter(now, CODE_MINUTES),
    attemptsLeft: CODE_ATTEMPTS,
  });
  const text = `${code} is your code to sign in on this device. It is valid for ${CODE_MINUTES} minutes.`;
  records.mails.push({ to: person.email, subject: 'Verify this device', text, at: now });
  const other = elsewhere.session.device;
  throw new Refusal(409, 'You are already signed in on another device.', {
    error_code: 'DEVICE_CONFLICT',
    challenge_token: challenge,
    otp_expires_in: CODE_MINUTES * 60,
    active_session: { platform_label: PLATFORMS[other.platform] ?? other.platform, device_name: other.model },
  });
}

/**
 * The password route passes the person, who must match the challenge. The hand-off route passes
 * none, since its link is already used up, and relies on the challenge to name the person.
 */
function takeOver(context: Context, person?: Person): object {
  const { records, now, body } = context;
  const { challenge_token, otp } = texts(body, 'challenge_token', 'otp');
  const device = deviceOf(body);
  const challenge = records.challenges.get(challenge_token);
  const refusal = (error_code: string, message: string) => new Refusal(422, message, { error_code });
  if (!challenge || (person && challenge.person !== person.id))
    throw refusal('CHALLENGE_INVALID', 'This verification is no longer valid. Please log in again.');
  if (challenge.device.id !== device.id)
    throw refusal('CHALLENGE_DEVICE_MISMATCH', 'This code was sent for another device. Please log in again.');
  // Expiry and attempts are tested before the code, so even the right code is refused once either
  // has run out.
  if (challenge.expires <= now) throw refusal('OTP_EXPIRED', 'The code has expired. Please log in again.');
  if (challenge.attemptsLeft === 0)
    throw refusal('OTP_ATTEMPTS_EXCEEDED', 'Too many incorrect codes. Please log in again.');
  if (challenge.code !== otp) {
    // Counts down from CODE_ATTEMPTS: the fifth wrong code brings it to 0, and the next request is
    // refused above without comparing codes.
    challenge.attemptsLeft--;
    throw refusal('OTP_INVALID', 'Invalid verification code.');
  }
  // Removed before the new session begins, so a challenge works once.
  records.challenges.delete(challenge_token);
  // Must come before begin, which issues the new token: signing out afterwards would delete that
  // one as well.
  signOut(records, challenge.person);
  return begin(context, known(records.people, challenge.person), device);
}

/** Ends all sessions of a person; their tokens are refused from now on. */
export function signOut(records: Records, person: number): void {
  // Goes through all tokens, so every workspace and device of the person is covered. Deleting
  // entries of a Map while looping over it is allowed.
  for (const [token, { session }] of records.tokens)
    if (session.person === person) records.tokens.delete(token);
}

export const signIn: Endpoints<Context> = {
  'POST /login': (context) => signInOrChallenge(context, personWithPassword(context)),

  'POST /login/force-other-device': (context) => takeOver(context, personWithPassword(context)),

  'POST /login/handoff': (context) => {
    const { records, now, body } = context;
    const { handoff_token } = texts(body, 'handoff_token');
    const handoff = records.handoffs.get(handoff_token);
    // Deleted before it is checked, so following the link uses it up even if it has expired or the
    // sign-in then ends in a device conflict.
    records.handoffs.delete(handoff_token);
    if (!handoff || handoff.expires <= now)
      throw new Refusal(401, 'This sign-in link has expired or was already used.');
    return signInOrChallenge(context, known(records.people, handoff.person));
  },

  'POST /login/handoff/force-other-device': (context) => takeOver(context),
};
