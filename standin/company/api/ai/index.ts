/*
 * Joins the chat, memory and model endpoints with a few of its own into one table for the server.
 * All of them work on the same records, one set per employee, made at the first request that needs
 * it.
 */
import type { EmployeeContext, Endpoints } from '../../server/endpoints';
import { conversations } from './conversations';
import { memory } from './memory';
import { model } from './model';
import { assistantOf } from './records';

const STATE = { model: 'gpt-5-nano' };

/** The assistant's area: what it keeps on the server, and the model that answers. */
export const ai: Endpoints<EmployeeContext> = {
  'GET /ai/bootstrap': ({ records, me }) => {
    const { memory, settings } = assistantOf(records.assistants, me.id);
    return { status: true, data: { memory, settings, ai: STATE } };
  },

  'PUT /ai/settings': ({ records, me, body }) => {
    // Merges: settings the request does not name keep their value.
    Object.assign(assistantOf(records.assistants, me.id).settings, body);
    return { status: true };
  },

  'POST /ai/turns/:id/close': ({ records, me, params }) => {
    assistantOf(records.assistants, me.id).closedTurns.add(params.id ?? '');
    return { status: true };
  },

  ...conversations,
  ...memory,
  ...model,
};
