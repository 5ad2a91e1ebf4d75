import type { RunEvent, ToolStep, ToolUndo } from '../core/types';

/** The reply of a turn as it grows. */
export interface GrowingReply {
  text: string;
  reasoning: string;
  steps: ToolStep[];
}

export const NO_REPLY: GrowingReply = { text: '', reasoning: '', steps: [] };

/** What an event makes of the reply. Its undo is kept by `keepUndo`, as it cannot be stored. */
export function replyAfter(
  reply: GrowingReply,
  event: RunEvent,
  keepUndo: (id: string, undo: ToolUndo) => void = () => {},
): GrowingReply {
  const { text, reasoning, steps } = reply;
  const change = (id: string, changes: Partial<ToolStep>) =>
    steps.map((step) => (step.id === id ? { ...step, ...changes } : step));
  switch (event.type) {
    case 'text':
      return { ...reply, text: text + event.delta };
    case 'text-reset':
      return { ...reply, text: '' };
    case 'reasoning':
      return { ...reply, reasoning: reasoning + event.delta };
    case 'tool-approval': {
      const { id, name, input, preview } = event;
      return { ...reply, steps: [...steps, { id, name, input, preview, status: 'approval' }] };
    }
    case 'tool-start': {
      const { id, name, input } = event;
      const isKnown = steps.some((step) => step.id === id);
      return {
        ...reply,
        steps: isKnown
          ? change(id, { status: 'running' })
          : [...steps, { id, name, input, status: 'running' }],
      };
    }
    case 'tool-end': {
      const { id, denied, error, summary, output, undo, document } = event;
      if (undo) keepUndo(id, undo);
      const status = denied ? 'denied' : error ? 'error' : 'done';
      return {
        ...reply,
        steps: change(id, { status, error, summary, output, document, undoLabel: undo?.label }),
      };
    }
  }
}
