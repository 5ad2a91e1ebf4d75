/** What the server says of calls: in its answers, and to the devices of those who take part or are called. */
import type { CallTokenGrant } from './voice';

export interface CallParticipant {
  employee_id: number;
  name?: string;
  profile_image?: string;
  status: string;
}

export interface CallRecord {
  id: number;
  status?: string;
  /** Until then it rings. */
  ring_expires_at: string;
  participants?: CallParticipant[];
}

export interface CallAdmission {
  call: CallRecord;
  token: CallTokenGrant;
}

export interface CallInitiated {
  call_id: number;
  ring_expires_at: string;
  initiator?: { id: number; name?: string; profile_image?: string };
  group_name?: string;
  chat_group_id?: number;
  participants?: CallParticipant[];
}

export interface CallAnswered {
  call_id: number;
  answered_by_employee_id: number;
}

export interface CallEnded {
  call_id: number;
  end_reason?: string;
  duration_seconds?: number;
}
