/** What a call is, and how it is put into words. */
import type { CallParticipant } from './records';

export type CallPhase = 'idle' | 'outgoing' | 'incoming' | 'connecting' | 'active' | 'ended';

export interface CallRosterEntry {
  employeeId: number;
  name: string;
  image?: string;
  /** As the server names it: "ringing", "joined", "rejected", "missed" or "left". */
  status: string;
}

export const entryOf = ({ employee_id, name, profile_image, status }: CallParticipant): CallRosterEntry => ({
  employeeId: employee_id,
  name: name || 'Unknown',
  image: profile_image,
  status,
});

export interface CallState {
  phase: CallPhase;
  callId?: number;
  /** The other person's name, or that of the channel which the employee calls. */
  peerName: string;
  peerImage?: string;
  muted: boolean;
  elapsedSeconds: number;
  /** There are several others. */
  isGroup: boolean;
  groupName?: string;
  /** The others. */
  roster: CallRosterEntry[];
  /** Employees who are heard right now, and those who send no sound. */
  speakingIds: number[];
  mutedIds: number[];
  endReason?: string;
  endedDurationSeconds?: number;
}

export const INITIAL_CALL_STATE: CallState = {
  phase: 'idle',
  peerName: '',
  muted: false,
  elapsedSeconds: 0,
  isGroup: false,
  roster: [],
  speakingIds: [],
  mutedIds: [],
};

export interface CallEnd {
  reason?: string;
  duration?: number;
}

export function formatCallDuration(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds));
  const parts = [Math.floor(whole / 60) % 60, whole % 60].map((part) => String(part).padStart(2, '0'));
  return [...(whole >= 3600 ? [Math.floor(whole / 3600)] : []), ...parts].join(':');
}

const PHASES: Partial<Record<CallPhase, string>> = {
  incoming: 'Incoming call',
  outgoing: 'Calling…',
  connecting: 'Connecting…',
};

export const callStatusText = (phase: CallPhase, seconds: number): string =>
  phase === 'active' ? formatCallDuration(seconds) : (PHASES[phase] ?? '');

export interface CallEndWords {
  title: string;
  detail?: string;
  canRetry: boolean;
  tone: 'negative' | 'neutral' | 'warning';
}

const ENDS: Record<string, CallEndWords> = {
  callee_rejected: { title: 'Call declined', canRetry: true, tone: 'negative' },
  ring_timeout: { title: 'No answer', canRetry: true, tone: 'neutral' },
  token_failure: {
    title: 'Connection failed',
    detail: 'Could not reach the call service.',
    canRetry: true,
    tone: 'negative',
  },
  max_duration_exceeded: {
    title: 'Call ended',
    detail: 'Maximum call length reached.',
    canRetry: false,
    tone: 'warning',
  },
};

export const describeCallEnd = (reason?: string, duration = 0): CallEndWords =>
  ENDS[reason ?? ''] ?? {
    title: 'Call ended',
    detail: duration > 0 ? formatCallDuration(duration) : undefined,
    canRetry: false,
    tone: 'neutral',
  };

const AWAY = ['ringing', 'rejected', 'missed', 'left'];

/** How many take part, this employee included, and of how many. */
export function countCall({ roster, speakingIds }: Pick<CallState, 'roster' | 'speakingIds'>) {
  const present = roster.filter(
    ({ employeeId, status }) => speakingIds.includes(employeeId) || !AWAY.includes(status),
  );
  return { present: present.length + 1, all: roster.length + 1 };
}
