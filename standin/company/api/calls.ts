import { type Call, known, type Records } from '../records';
import { type EmployeeContext, type Endpoints, found } from '../server/endpoints';
import { minutesAfter } from '../time';
import { newSecret } from './sign-in';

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

/** Admission to the audio channel. The audio service itself has no stand-in. */
const grant = (call: Call, employee: number) => ({
  app_id: 'a54f1e07c9b24d0c8f3e6b7d2190ce48',
  channel: `call_${call.id}`,
  token: newSecret(),
  uid: employee,
});

/** The call that the path names, if the sender takes part in it. */
const chosen = ({ records, me, params }: EmployeeContext) =>
  found(
    records.calls.filter(({ participants }) => participants.has(me.id)),
    params.id,
  );

function end({ emit, now }: EmployeeContext, call: Call, status: Call['status'], reason: string): object {
  if (call.status === 'ringing' || call.status === 'active') {
    call.status = status;
    const event = {
      call_id: call.id,
      end_reason: reason,
      duration_seconds: Math.round((now.getTime() - call.started.getTime()) / 1000),
    };
    emit(`private-call_${call.id}`, 'call.ended', event);
    for (const employee of call.participants.keys()) emit(`private-user_${employee}`, 'call.ended', event);
  }
  return { success: true };
}

export const calls: Endpoints<EmployeeContext> = {
  'POST /calls': ({ records, me, person, now, body, emit }) => {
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
    const { records, me, token, emit } = context;
    const call = chosen(context);
    const elsewhere = call.participants.get(me.id) === 'joined';
    if (elsewhere) return { success: true, data: { answered_elsewhere: true } };
    call.participants.set(me.id, 'joined');
    call.status = 'active';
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
    const ringing = [...call.participants.values()].some((status) => status === 'ringing');
    return ringing || call.status === 'active'
      ? { success: true }
      : end(context, call, 'rejected', 'callee_rejected');
  },

  'POST /calls/:id/end': (context) => {
    const call = chosen(context);
    const byCaller = call.initiator === context.me.id;
    return end(context, call, 'completed', byCaller ? 'initiator_hangup' : 'callee_hangup');
  },

  'POST /calls/:id/token': (context) => ({
    success: true,
    data: { token: grant(chosen(context), context.me.id) },
  }),
};
