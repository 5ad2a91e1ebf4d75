import { TIMINGS } from '../../core/config';
import { isNetworkError, type RequestOptions, request, sleep, UnexpectedForm } from '../../core/request';
import type { CallAdmission, CallRecord } from './records';
import type { CallTokenGrant } from './voice';

/** The engine words every failure itself. */
const send = async <Data>(path: string, options: RequestOptions): Promise<Data> => {
  const common = { service: 'CALL', timeout: TIMINGS.API_REQUEST_TIMEOUT, _noToast: true };
  const { data } = await request<{ data: Data }>(`/employee/calls${path}`, { ...common, ...options });
  return data ?? ({} as Data);
};

const post = <Data = unknown>(path: string, options?: RequestOptions) =>
  send<Data>(path, { method: 'POST', ...options });

const PAUSE_MS = 3000;
const PATIENCE_MS = 60_000;

/** Where the network is lost, the server hears of it afterwards: else a call would ring on that was taken back. */
async function insist(path: string, options?: RequestOptions): Promise<void> {
  for (const end = Date.now() + PATIENCE_MS; ; await sleep(PAUSE_MS)) {
    try {
      return void (await post(path, { evenOffline: true, ...options }));
    } catch (error) {
      if (!isNetworkError(error) || Date.now() > end) throw error;
    }
  }
}

export const callRequests = {
  // Sent twice, this would ring twice and the next would be "answered elsewhere".
  async initiateCall(callee_ids: readonly number[], chat_group_id?: number): Promise<CallAdmission> {
    const answer = await post<CallAdmission>('', { body: { callee_ids, chat_group_id }, _noRetry: true });
    if (!answer.call?.id || !answer.token) throw new UnexpectedForm(answer);
    return answer;
  },
  answerCall: (id: number) =>
    post<Partial<CallAdmission> & { answered_elsewhere?: boolean }>(`/${id}/answer`, { _noRetry: true }),
  rejectCall: (id: number) => insist(`/${id}/reject`),
  /** Under the token of the one who took part, and also when the page goes away at once. */
  endCall: (id: number, token?: string | null) => insist(`/${id}/end`, { token, keepalive: true }),
  fetchCallToken: async (id: number) => (await post<{ token: CallTokenGrant }>(`/${id}/token`)).token,
  getCall: async (id: number) => (await send<{ call: CallRecord }>(`/${id}`, {})).call,
};
