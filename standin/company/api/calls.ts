/*
 * Carries calls from ringing through active to a closing status, and tells those concerned over
 * realtime channels. A call lives in the shared records with a status of its own and one for each
 * participant; the routes change the participants first and then decide what that means for the
 * whole call. Closing goes through one function, whether it comes from a rejection, a hang-up or
 * the ring timer, and does nothing to a call that is already closed. Apart from starting a call,
 * the routes first look it up among those the sender takes part in.
 */
import { type Call, known, type Records } from '../records';
import { type EmployeeContext, type Endpoints, found, Refusal } from '../server/endpoints';
import { minutesAfter } from '../time';
import { newSecret } from './sign-in';

/**
 * That is 45 seconds. The expiry time sent to clients and the timer on the server both use it, so
 * they stay in step.
 */
const RING_MINUTES = 0.75;

function callRecord(records: Records, call: Call) {
  return {
    id: call.id,
    status: call.status,
    ring_expires_at: minutesAfter(call.started, RING_MINUTES).toISOString(),
    participants: [...call.participants].map(([employee_id, status]) => {
      const { name, picture } = known(records.people, known(records.employees, employee_id).person);
      return { employee_id, name, profile_image: picture, status };
    }),
  };
}

/** Admission to the audio. There is no audio service here: the pages of a call speak to each other directly. */
const grant = (call: Call, employee: number) => ({
  app_id: 'a54f1e07c9b24d0c8f3e6b7d2190ce48',
  channel: `call_${call.id}`,
  token: `direct:${newSecret()}`,
  uid: employee,
});

/** The call that the path names, if the sender takes part in it. */
const chosen = ({ records, me, params }: EmployeeContext) =>
  found(
    records.calls.filter(({ participants }) => participants.has(me.id)),
    params.id,
  );

/**
 * These two are the open statuses; the others a call can get here are final.
 */
const isOpen = ({ status }: Call) => status === 'ringing' || status === 'active';
const count = ({ participants }: Call, status: string) =>
  [...participants.values()].filter((one) => one === status).length;

/**
 * The guard makes repeated endings harmless: a late hang-up neither overwrites the status nor
 * sends call.ended twice.
 */
function end({ emit, now }: Pick<EmployeeContext, 'emit' | 'now'>, call: Call, reason: string): void {
  if (!isOpen(call)) return;
  // Time counts from the first answer, not from the ringing: answered at 12:00:00 and ended at
  // 12:01:05.4 gives 65 seconds. An unanswered call has 0.
  const spoken = call.answered ? Math.round((now.getTime() - call.answered.getTime()) / 1000) : 0;
  // Once answered, a call is completed whatever the reason. Otherwise the reason decides, and one
  // without an entry, such as ring_timeout or callee_hangup, counts as missed.
  call.status = call.answered ? 'completed' : (UNANSWERED[reason] ?? 'missed');
  const event = { call_id: call.id, end_reason: reason, duration_seconds: spoken };
  emit(`private-call_${call.id}`, 'call.ended', event);
  for (const employee of call.participants.keys()) emit(`private-user_${employee}`, 'call.ended', event);
}

const UNANSWERED: Record<string, Call['status']> = {
  callee_rejected: 'rejected',
  initiator_hangup: 'cancelled',
};

/** Anyone who has not answered by then has missed it. */
function expire(context: EmployeeContext, call: Call): void {
  // This also runs for a call that somebody has answered: those still ringing are marked as missed
  // while the others talk on. The next line closes the call only if nobody picked up.
  for (const [id, status] of call.participants) if (status === 'ringing') call.participants.set(id, 'missed');
  if (call.status === 'ringing') end(context, call, 'ring_timeout');
}

export const calls: Endpoints<EmployeeContext> = {
  'POST /calls': (context) => {
    const { records, me, person, now, body, emit } = context;
    // The lookups come before the call is stored and the timer set. A single id works as well as a
    // list.
    const callees = [body.callee_ids].flat().map((id) => found(records.employees, id).id);
    const group = records.channels.find(({ id }) => id === Number(body.chat_group_id));
    const call: Call = {
      id: ++records.lastId,
      initiator: me.id,
      status: 'ringing',
      participants: new Map([[me.id, 'joined'], ...callees.map((id) => [id, 'ringing'] as const)]),
      started: now,
    };
    records.calls.push(call);
    // The timer is not cancelled when the call is answered or ended; expire checks the state
    // instead. With unref, a waiting timer does not keep the process running.
    setTimeout(() => expire(context, call), RING_MINUTES * 60_000).unref();
    // One snapshot serves both the events and the answer, so callees and caller see the same
    // participants and expiry.
    const record = callRecord(records, call);
    for (const callee of callees)
      emit(`private-user_${callee}`, 'call.initiated', {
        call_id: call.id,
        ring_expires_at: record.ring_expires_at,
        initiator: { id: me.id, name: person.name, profile_image: person.picture },
        participants: record.participants,
        ...(group && { group_name: group.name, chat_group_id: group.id }),
      });
    return { success: true, data: { call: record, token: grant(call, me.id) } };
  },

  'GET /calls/:id': (context) => ({
    success: true,
    data: { call: callRecord(context.records, chosen(context)) },
  }),

  'POST /calls/:id/answer': (context) => {
    const { records, me, token, now, emit } = context;
    const call = chosen(context);
    if (!isOpen(call)) throw new Refusal(409, 'This call has ended.');
    // Whoever has joined already, on another device for instance, gets no token here and triggers
    // no second event. The caller counts as joined from the start.
    const elsewhere = call.participants.get(me.id) === 'joined';
    if (elsewhere) return { success: true, data: { answered_elsewhere: true } };
    call.participants.set(me.id, 'joined');
    call.status = 'active';
    // Only the first answer sets the time; later ones in a group call must not shorten the
    // duration.
    call.answered ??= now;
    const event = {
      call_id: call.id,
      answered_by_employee_id: me.id,
      answered_device_session_id: token.session.id,
    };
    emit(`private-call_${call.id}`, 'call.answered', event);
    emit(`private-user_${me.id}`, 'call.answered', event);
    return {
      success: true,
      data: { answered_elsewhere: false, token: grant(call, me.id), call: callRecord(records, call) },
    };
  },

  'POST /calls/:id/reject': (context) => {
    const call = chosen(context);
    call.participants.set(context.me.id, 'rejected');
    // One rejection does not end a group call while another callee still rings. With two callees,
    // the second rejection closes it as rejected.
    if (call.status === 'ringing' && count(call, 'ringing') === 0) end(context, call, 'callee_rejected');
    return { success: true };
  },

  /** Anyone who hangs up leaves. The call ends when nobody is left to talk to. */
  'POST /calls/:id/end': (context) => {
    const call = chosen(context);
    const { me } = context;
    // A closed call keeps its participants as they were, so a late request does not turn "missed"
    // into "left".
    if (isOpen(call)) call.participants.set(me.id, 'left');
    // If the caller hangs up while it rings, nobody is joined and the call becomes cancelled. Of
    // three who are talking, one may leave and two go on; when the next leaves, one remains and
    // the call is completed.
    if (count(call, 'joined') < 2)
      end(context, call, call.initiator === me.id ? 'initiator_hangup' : 'callee_hangup');
    return { success: true };
  },

  'POST /calls/:id/token': (context) => ({
    success: true,
    data: { token: grant(chosen(context), context.me.id) },
  }),
};
