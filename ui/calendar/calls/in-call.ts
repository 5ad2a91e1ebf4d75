/** How the other areas start a call, and know of one. */
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { fire } from '../../core/events';
import type { CallPhase, CallRosterEntry } from './call';

export interface StartCallRequest {
  calleeIds: readonly number[];
  /** The person's name, or the channel's. */
  peerName: string;
  peerImage?: string;
  /** The channel that the call belongs to. */
  chatGroupId?: number;
  roster?: CallRosterEntry[];
}

declare module '../../core/events' {
  interface WindowEvents {
    'rivive:start-call': StartCallRequest;
  }
}

export const START_CALL_EVENT = 'rivive:start-call';

export const requestStartCall = (request: StartCallRequest): void => fire(START_CALL_EVENT, request);

const call = createStore((): CallPhase => 'idle');

export const tellCallPhase = (phase: CallPhase): void => call.setState(phase, true);

/** Whether the employee is in a call now, also one that still rings. */
export const useInCall = (): boolean => useStore(call, (phase) => phase !== 'idle' && phase !== 'ended');

/** Whether the employee is heard in a call now. */
export const useIsTalking = (): boolean =>
  useStore(call, (phase) => phase === 'connecting' || phase === 'active');
