/** What the server tells the devices of those who are in a call, or called. */
import type { CallParticipant } from './requests';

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
  answered_device_session_id?: number;
}

export interface CallEnded {
  call_id: number;
  end_reason?: string;
  duration_seconds?: number;
}
