/** What may come back of a deed that was done, and of a request that is refused. */
import type { Rules, Said } from './rules';

/**
 * Both rule sets below take in this list, so an endpoint added here may answer a deed with "OK" or
 * nothing, and may also refuse with HTTP 200 and `status: false` in the body. A client of these
 * endpoints can rely neither on JSON after success nor on the HTTP status after a refusal.
 */
const ASSISTANT = [
  'PUT /ai/settings',
  'POST /ai/turns/:id/close',
  'PATCH /ai/conversations/:id',
  'DELETE /ai/conversations/:id',
  'POST /ai/conversations/:id/messages',
  'DELETE /ai/conversations/:id/messages',
  'PATCH /ai/messages/:id',
  'POST /ai/memory/ops',
];

/** An answer of text is sent as it is. */
export const done: Rules = {
  'deed that was done': {
    in: [
      'POST /tasks/:id/status',
      'DELETE /tasks/:id',
      'POST /tasks/:id/members',
      'POST /tasks/trash/:id/restore',
      ...ASSISTANT,
    ],
    forms: { 'OK, not JSON': () => 'OK', nothing: () => '' },
  },
};

/** These are given the status of the refusal too. */
export const refusals: Rules = {
  refusal: {
    in: [
      'POST /tasks/:id/status',
      'DELETE /tasks/:id',
      'GET /tasks/:id',
      'GET /tasks/:id/activity',
      'GET /tasks/:id/members',
      'POST /tasks/:id/members',
      'GET /tasks/assignable-members',
      'POST /tasks/trash/:id/restore',
      'POST /task-labels',
      'GET /projects/:id',
      'PUT /projects/:id',
      'GET /projects/:id/tasks',
      'POST /projects/:id/members',
      'DELETE /projects/:id/members/:employee',
      'POST /projects/:id/archive',
      'POST /projects/:id/unarchive',
      'POST /ai/openai/responses',
      ...ASSISTANT,
    ],
    forms: {
      'status: false, with HTTP 200': ({ body: { success, ...body } }) => ({
        status: 200,
        body: { ...body, status: false },
      }),
    },
  },
  'meeting that needs a connection': {
    in: ['POST /calendar/events'],
    forms: {
      'neither success nor status': onlyUnconnected(({ body: { success, message, ...body } }) => ({
        status: 200,
        body,
      })),
      'status: false': onlyUnconnected(({ body: { success, ...body } }) => ({
        status: 200,
        body: { ...body, status: false },
      })),
      'HTTP 422': onlyUnconnected(({ body }) => ({ status: 422, body })),
    },
  },
};

/**
 * Wraps a change so that it touches just the refusals that ask for a connection. The endpoint can
 * refuse for other reasons as well, and those keep their status and body. As a function
 * declaration it is hoisted, which lets `refusals` call it above while that object is being built.
 */
function onlyUnconnected(change: (refusal: Said) => Said) {
  // With `{ success: false, message, requires_auth: true, auth_url }`, the first form sends HTTP
  // 200 and leaves requires_auth and auth_url. A body without requires_auth returns as the same
  // object.
  return (refusal: Said) => (refusal.body.requires_auth ? change(refusal) : refusal);
}
