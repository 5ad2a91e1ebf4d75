import type { GrowingReply } from '../screen/steps';

/** How far an answer in a chat has come. */
export interface ChatAgentRun extends GrowingReply {
  status: 'reading' | 'thinking' | 'posting' | 'posted' | 'not-posted' | 'failed';
  startedAt: number;
  /** Milliseconds until the first words. */
  thoughtMs?: number;
  error?: string;
}

export const isOver = ({ status }: ChatAgentRun): boolean =>
  status === 'posted' || status === 'not-posted' || status === 'failed';

/** It asks the employee whether it may do something. */
export const isWaiting = ({ steps }: ChatAgentRun): boolean =>
  steps.some(({ status }) => status === 'approval');

/** A document can be downloaded from its card alone. */
export const hasDocument = ({ steps }: ChatAgentRun): boolean => steps.some(({ document }) => document);
