import { createStore } from 'zustand/vanilla';
import { appConfig } from '../../core/config';
import { desktop } from '../../core/desktop';
import { type RequestError, sessionToken } from '../../core/request';
import { toast } from '../../core/toast';
import { type CallEnd, type CallState, entryOf, INITIAL_CALL_STATE } from './call';
import { failureText } from './failure-text';
import type { StartCallRequest } from './in-call';
import type { CallAnswered, CallEnded, CallInitiated, CallParticipant } from './records';
import { callRequests } from './requests';
import { type CallLine, type CallTokenGrant, joinVoice, type VoiceEvents, type VoiceStay } from './voice';

interface Self {
  employeeId?: number;
  /** Calls end under it, also when the session or the workspace has just ended. */
  token?: string | null;
}

interface OngoingCall {
  id?: number;
  voice?: VoiceStay;
  /** Who is heard under which number. */
  people: Map<number, number>;
  /** Nobody else has been met in its audio since. */
  aloneSince?: number;
  /** The call of the person who is called, who called at the same moment. */
  opposite?: number;
  stopHearing?(): void;
}

const TERMINAL_CALL_STATUSES = ['completed', 'missed', 'rejected', 'cancelled', 'failed'];
const ENDED_SHOWN_MS = 5000;
/** At least, and where this machine's clock contradicts the server's: the server ends it by its own. */
const RING_MS = 45_000;
const LONGEST_RING_MS = 300_000;
/** The other page may have crashed while it rang, or never have learned that its call was made. */
const ALONE_MS = 30_000;
/** Quieter is silence. */
const SPEAKING_LEVEL = 5;
const WHO = 'client-in-call';

const ringTimeLeft = (expires: string) => Date.parse(expires) - Date.now();

/**
 * The one call that this window can take part in. While an action waits for the server the call may end, or another may
 * begin: whatever comes late is compared with `#call` and, if that is another, undone.
 */
export class CallEngine {
  readonly state = createStore<CallState>(() => INITIAL_CALL_STATE);
  /** The latest, to be kept up to date by the code that holds the engine. */
  self: Self = {};
  /** Whether an ended call is shown for a moment. */
  showsEnd = true;
  /** Tells the other tabs of this browser: of a group's call that goes on the server says nothing. */
  tellDeclined?: (id: number) => void;
  #call: OngoingCall | null = null;
  /** Calls that have rung here; an event can come twice. */
  readonly #rung = new Set<number>();
  #ringing?: ReturnType<typeof setTimeout>;
  #ticking?: ReturnType<typeof setInterval>;
  #showingEnd?: ReturnType<typeof setTimeout>;

  constructor(private readonly line: CallLine) {}

  get #now(): CallState {
    return this.state.getState();
  }

  /** Ends with the joined audio, or fails after it has said why. */
  async startCall({ calleeIds, peerName, peerImage, chatGroupId, ...given }: StartCallRequest) {
    if (this.#now.phase === 'ended') this.dismissEnded();
    if (this.#now.phase !== 'idle') return;
    if (calleeIds.length === 0) {
      toast.error('Call failed', 'There is nobody to call in this conversation.');
      return;
    }
    const isGroup = calleeIds.length > 1;
    const groupName = isGroup ? peerName : undefined;
    const one = { employeeId: calleeIds[0] as number, name: peerName, image: peerImage, status: 'ringing' };
    const roster = given.roster ?? (isGroup ? [] : [one]);
    const call = this.#begin({ phase: 'outgoing', peerName, peerImage, isGroup, groupName, roster });
    try {
      const { call: record, token } = await callRequests.initiateCall(calleeIds, chatGroupId);
      if (call !== this.#call) return void this.#endAtServer(record.id);
      this.#identify(call, record.id);
      this.#ringFor(record.ring_expires_at, () => this.#noAnswer());
      this.#apply(record.participants);
      await this.#join(call, token);
    } catch (error) {
      this.#fail(call, error, 'start', 'Could not start the call. Please try again.');
      throw error;
    }
    await this.#meet(call);
  }

  async acceptCall(): Promise<void> {
    const call = this.#call;
    if (!call?.id || this.#now.phase !== 'incoming') return;
    this.state.setState({ phase: 'connecting' });
    try {
      const { answered_elsewhere, token, call: record } = await callRequests.answerCall(call.id);
      if (call !== this.#call) return answered_elsewhere ? undefined : void this.#endAtServer(call.id);
      if (answered_elsewhere) return this.#finish();
      if (!token) throw new Error('Could not join the call. Please try again.');
      clearTimeout(this.#ringing);
      this.#identify(call, call.id);
      await this.#join(call, token);
      if (call !== this.#call) return;
      this.#activate();
      if (!record) return;
      this.#apply(record.participants);
      // The others of a group may still be called.
      this.#ringFor(record.ring_expires_at, () => this.#noAnswer());
    } catch (error) {
      this.#fail(call, error, 'answer', 'Could not join the call. Please try again.');
    }
  }

  declineCall(): void {
    const id = this.#call?.id;
    this.#finish();
    if (!id) return;
    this.tellDeclined?.(id);
    callRequests
      .rejectCall(id)
      .catch((error) => console.error('[CALL] Failed to reject call:', id, String(error)));
  }

  /** The employee has declined it in another place. */
  declined(id: number): void {
    if (id === this.#call?.id && this.#now.phase === 'incoming') this.#finish();
  }

  hangUp(end?: CallEnd): void {
    const id = this.#call?.id;
    this.#finish(end);
    if (id) this.#endAtServer(id);
  }

  toggleMute(): void {
    const muted = !this.#now.muted;
    this.state.setState({ muted });
    this.#call?.voice?.setMuted(muted);
  }

  dismissEnded(): void {
    clearTimeout(this.#showingEnd);
    if (this.#now.phase === 'ended') this.state.setState(INITIAL_CALL_STATE, true);
  }

  /** The page goes away. A call that comes in is not over for that: it rings on elsewhere. */
  leavePage(): void {
    if (this.#call?.id && this.#now.phase !== 'incoming') this.#endAtServer(this.#call.id);
  }

  /** The session goes away. */
  abandon(): void {
    this.leavePage();
    this.#finish();
  }

  /** Somebody calls. */
  async ring(event: CallInitiated, groupName = event.group_name): Promise<void> {
    const id = event.call_id;
    if (this.#rung.has(id)) return;
    this.#rung.add(id);
    const isExpired = ringTimeLeft(event.ring_expires_at) <= 0;
    // Events come at once: it is more likely that this machine's clock is wrong.
    if (isExpired && (await this.#isOver(id, true))) return;
    if (this.#now.phase === 'ended') this.dismissEnded();
    if (this.#now.phase !== 'idle') return this.#cross(event);
    const { name: peerName = 'Unknown', profile_image: peerImage } = event.initiator ?? {};
    const call = this.#begin({ phase: 'incoming', callId: id, peerName, peerImage, groupName });
    call.id = id;
    this.#ringFor(event.ring_expires_at, () => this.#finish({ reason: 'ring_timeout' }));
    this.#apply(event.participants);
    await this.lookAgain();
  }

  async #cross({ call_id, initiator, participants }: CallInitiated): Promise<void> {
    const { phase, roster } = this.#now;
    // Anyone who calls one colleague does not want to be heard by a group.
    const areTwo = roster.length === 1 && participants?.length === 2;
    if (!this.#call || phase !== 'outgoing' || !areTwo || roster[0]?.employeeId !== initiator?.id) return;
    this.#call.opposite = call_id;
    await this.#meet(this.#call);
  }

  /** Two who call each other want to talk: the later of their calls gives way, and its caller answers the other one. */
  async #meet(call: OngoingCall): Promise<void> {
    const { id, opposite, voice } = call;
    if (call !== this.#call || !id || !voice || !opposite || opposite > id) return;
    const { peerName, peerImage, roster, muted } = this.#now;
    this.hangUp();
    this.#begin({ phase: 'incoming', callId: opposite, peerName, peerImage, roster, muted }).id = opposite;
    await this.acceptCall();
  }

  /** The call may have ended without a word reaching this page. */
  async lookAgain(): Promise<void> {
    const call = this.#call;
    if (!call?.id || !(await this.#isOver(call.id, false)) || call !== this.#call) return;
    this.#finish(this.#now.phase === 'incoming' ? undefined : { reason: 'hangup' });
  }

  /** Somebody has answered: a colleague, or this employee in another place. */
  answered({ call_id, answered_by_employee_id: by }: CallAnswered): void {
    if (!call_id || call_id !== this.#call?.id) return;
    if (by === this.self.employeeId) {
      // It was not here as long as it rings here: another tab of this browser says the same of its device.
      if (this.#now.phase === 'incoming') this.#finish();
      return;
    }
    this.#setStatus(by, 'joined');
    if (this.#now.phase === 'outgoing') this.#activate();
  }

  ended({ call_id, end_reason, duration_seconds }: CallEnded): void {
    if (call_id && end_reason === 'callee_rejected') this.declined(call_id);
    if (call_id && call_id === this.#call?.id)
      this.#finish({ reason: end_reason, duration: duration_seconds });
  }

  /** Whether the server has no such call any more. Where it cannot say, the call is what `otherwise` has it. */
  async #isOver(id: number, otherwise: boolean): Promise<boolean> {
    try {
      const { status = '', participants } = await callRequests.getCall(id);
      if (this.#call?.id === id && this.#now.phase === 'incoming') this.#apply(participants);
      return TERMINAL_CALL_STATUSES.includes(status);
    } catch (error) {
      return (error as RequestError).status === 404 || otherwise;
    }
  }

  #begin(state: Partial<CallState>): OngoingCall {
    this.state.setState({ ...INITIAL_CALL_STATE, ...state }, true);
    this.#call = { people: new Map() };
    return this.#call;
  }

  /** From now on the desktop process ends the call should the application quit. */
  #identify(call: OngoingCall, callId: number): void {
    call.id = callId;
    this.state.setState({ callId });
    const token = sessionToken();
    if (token) void desktop()?.app.setActiveCall({ callId, token, apiBase: appConfig.api.baseUrl });
  }

  #ringFor(expires: string, expired: () => void): void {
    const left = ringTimeLeft(expires);
    clearTimeout(this.#ringing);
    this.#ringing = setTimeout(expired, left > RING_MS && left < LONGEST_RING_MS ? left : RING_MS);
  }

  #noAnswer(): void {
    const { phase, roster } = this.#now;
    if (phase === 'outgoing') this.hangUp({ reason: 'ring_timeout' });
    // Of a group, those who have not answered by now will not.
    else
      for (const { employeeId, status } of roster)
        if (status === 'ringing') this.#setStatus(employeeId, 'missed');
  }

  #activate(): void {
    if (this.#now.phase === 'active') return;
    const start = Date.now();
    this.state.setState({ phase: 'active' });
    clearInterval(this.#ticking);
    this.#ticking = setInterval(() => {
      const now = Date.now();
      this.state.setState({ elapsedSeconds: Math.max(0, Math.floor((now - start) / 1000)) });
      const aloneSince = this.#call?.aloneSince;
      if (aloneSince && now - Math.max(start, aloneSince) > ALONE_MS)
        this.hangUp({ reason: 'token_failure' });
    }, 1000);
  }

  #apply(participants: CallParticipant[] = []): void {
    const roster = participants.filter((one) => one && one.employee_id !== this.self.employeeId).map(entryOf);
    if (roster.length === 0) return;
    const isGroup = roster.length > 1;
    this.state.setState(({ peerImage }) => ({
      roster,
      isGroup,
      peerImage: isGroup ? undefined : peerImage,
    }));
  }

  #setStatus(employeeId: number | undefined, status: string): void {
    this.state.setState(({ roster }) => ({
      roster: roster.map((one) => (one.employeeId === employeeId ? { ...one, status } : one)),
    }));
  }

  async #join(call: OngoingCall, grant: CallTokenGrant): Promise<void> {
    call.aloneSince = Date.now();
    const stay = await joinVoice(grant, this.#eventsOf(call), () => this.#now.muted, this.line);
    if (call !== this.#call) return stay.leave();
    call.voice = stay;
    // The button may have been pressed meanwhile.
    stay.setMuted(this.#now.muted);
    this.#introduce(call, grant.uid);
  }

  /** Devices are heard by number: each tells the others whose it is. */
  #introduce(call: OngoingCall, uid: number): void {
    const tell = () => this.line.say(WHO, { uid, employee_id: this.self.employeeId });
    call.stopHearing?.();
    call.stopHearing = this.line.hear(
      WHO,
      (other: { uid: number; employee_id: number }) => {
        if (call.people.get(other.uid) === other.employee_id) return;
        call.people.set(other.uid, other.employee_id);
        tell();
      },
      tell,
    );
  }

  #eventsOf(call: OngoingCall): VoiceEvents {
    const inCall =
      <Args extends unknown[]>(handle: (...args: Args) => void) =>
      (...args: Args): void => {
        if (call === this.#call) handle(...args);
      };
    return {
      onRemoteAudio: inCall((uid) => {
        call.aloneSince = undefined;
        this.#setStatus(call.people.get(uid), 'joined');
        this.#activate();
      }),
      onRemoteLeft: inCall((uid, remaining) => {
        if (remaining === 0) return this.hangUp({ reason: 'hangup' });
        this.#setStatus(call.people.get(uid), 'left');
      }),
      onRemoteMuted: inCall((uid, muted) => {
        call.aloneSince = undefined;
        const id = call.people.get(uid);
        const { mutedIds } = this.#now;
        if (!id || mutedIds.includes(id) === muted) return;
        this.state.setState({ mutedIds: muted ? [...mutedIds, id] : mutedIds.filter((one) => one !== id) });
      }),
      onVolumeLevels: inCall((levels) => {
        const ids = levels
          .filter(({ level }) => level > SPEAKING_LEVEL)
          .flatMap(({ uid }) => call.people.get(uid) ?? []);
        if (String(ids) !== String(this.#now.speakingIds)) this.state.setState({ speakingIds: ids });
      }),
      onTokenWillExpire: inCall(async () => {
        try {
          await call.voice?.renewToken((await callRequests.fetchCallToken(call.id as number)).token);
        } catch (error) {
          console.error('[CALL] Token re-issue failed:', call.id, String(error));
        }
      }),
      onDisconnected: inCall(async () => {
        try {
          const former = call.voice;
          call.voice = undefined;
          await former?.leave();
          await this.#join(call, await callRequests.fetchCallToken(call.id as number));
        } catch (error) {
          console.error('[CALL] Reconnect failed:', call.id, String(error));
          if (call === this.#call) this.hangUp();
        }
      }),
    };
  }

  #fail(call: OngoingCall, error: unknown, deed: string, otherwise: string): void {
    // Of a call that has ended meanwhile nobody wants to hear.
    if (call !== this.#call) return;
    console.error(`[CALL] Failed to ${deed} call:`, call.id, String(error));
    toast.error('Call failed', failureText(error, otherwise));
    this.hangUp();
  }

  #endAtServer(id: number): void {
    callRequests.endCall(id, this.self.token).catch(() => {});
  }

  /** Without an end the call just goes away. */
  #finish(end?: CallEnd): void {
    const call = this.#call;
    this.#call = null;
    clearTimeout(this.#ringing);
    clearInterval(this.#ticking);
    clearTimeout(this.#showingEnd);
    call?.stopHearing?.();
    // Says goodbye over the call's channel, which is released only after this.
    void call?.voice?.leave();
    void desktop()?.app.setActiveCall(null);
    if (end && this.showsEnd) {
      const { reason: endReason, duration: endedDurationSeconds } = end;
      this.state.setState({ phase: 'ended', muted: false, speakingIds: [], endReason, endedDurationSeconds });
      this.#showingEnd = setTimeout(() => this.dismissEnded(), ENDED_SHOWN_MS);
    } else this.state.setState(INITIAL_CALL_STATE, true);
  }
}
