/** How the other areas start a call, and know of one. */
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { fire } from '../../core/events';
import type { CallRosterEntry } from './call';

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

const inCall = createStore(() => false);

export const setInCall = (isInCall: boolean): void => inCall.setState(isInCall, true);

/** Whether the employee is in a call now, also one that still rings. */
export const useInCall = (): boolean => useStore(inCall);
