import { TIMINGS } from '../../core/config';
import { type RequestOptions, request } from '../../core/request';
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

/** The engine words every failure itself. */
const send = async <Data>(path: string, options: RequestOptions): Promise<Data> => {
  const common = { service: 'CALL', timeout: TIMINGS.API_REQUEST_TIMEOUT, _noToast: true };
  const { data } = await request<{ data: Data }>(`/employee/calls${path}`, { ...common, ...options });
  return data;
};

const post = <Data = unknown>(path: string, options?: RequestOptions) =>
  send<Data>(path, { method: 'POST', ...options });

export const callRequests = {
  // Sent twice, this would ring twice and the next would be "answered elsewhere".
  initiateCall: (callee_ids: readonly number[], chat_group_id?: number) =>
    post<{ call: CallRecord; token: CallTokenGrant }>('', {
      body: { callee_ids, chat_group_id },
      _noRetry: true,
    }),
  answerCall: (id: number) =>
    post<{ answered_elsewhere?: boolean; token?: CallTokenGrant; call?: CallRecord }>(`/${id}/answer`, {
      _noRetry: true,
    }),
  rejectCall: (id: number) => post(`/${id}/reject`),
  endCall: (id: number, options?: RequestOptions) => post(`/${id}/end`, options),
  fetchCallToken: async (id: number) => (await post<{ token: CallTokenGrant }>(`/${id}/token`)).token,
  getCall: async (id: number) => (await send<{ call: CallRecord }>(`/${id}`, {})).call,
};
