import type { RunEvent, ToolStep, ToolUndo } from '../core/types';
import { ACTION_TOOLS } from '../tools/catalogue';

/** The reply of a turn as it grows. */
export interface GrowingReply {
  text: string;
  reasoning: string;
  steps: ToolStep[];
}

export const NO_REPLY: GrowingReply = { text: '', reasoning: '', steps: [] };

type KeepUndo = (id: string, undo: ToolUndo) => void;

/** What an event makes of the steps. An undo is kept by `keepUndo`, as it cannot be stored. */
export function stepsAfter(steps: ToolStep[], event: RunEvent, keepUndo: KeepUndo = () => {}): ToolStep[] {
  const change = (id: string, changes: Partial<ToolStep>) =>
    steps.map((step) => (step.id === id ? { ...step, ...changes } : step));
  switch (event.type) {
    case 'tool-approval': {
      const { id, name, input, preview } = event;
      return [...steps, { id, name, input, preview, status: 'approval' }];
    }
    case 'tool-start': {
      const { id, name, input } = event;
      const isKnown = steps.some((step) => step.id === id);
      return isKnown ? change(id, { status: 'running' }) : [...steps, { id, name, input, status: 'running' }];
    }
    case 'tool-end': {
      const { id, denied, error, summary, output, undo, document } = event;
      if (undo) keepUndo(id, undo);
      const status = denied ? 'denied' : error ? 'error' : 'done';
      return change(id, { status, error, summary, output, document, undoLabel: undo?.label });
    }
    default:
      return steps;
  }
}

export function replyAfter(reply: GrowingReply, event: RunEvent, keepUndo?: KeepUndo): GrowingReply {
  switch (event.type) {
    case 'text':
      return { ...reply, text: reply.text + event.delta };
    case 'text-reset':
      return { ...reply, text: '' };
    case 'reasoning':
      return { ...reply, reasoning: reply.reasoning + event.delta };
    default:
      return { ...reply, steps: stepsAfter(reply.steps, event, keepUndo) };
  }
}

/** Nothing waits for a decision any more, and what was still being read tells nothing. What was approved goes on. */
export const stepsWhenStopped = (steps: readonly ToolStep[]): ToolStep[] =>
  steps
    .filter(({ status, name }) => status !== 'running' || ACTION_TOOLS.has(name))
    .map((step) => (step.status === 'approval' ? { ...step, status: 'denied' } : step));
