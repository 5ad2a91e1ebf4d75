import { type EmployeeContext, type Endpoints, Refusal } from '../../server/endpoints';
import { assistantOf, type Fact } from './records';

/** What must not be remembered of anybody. */
const SENSITIVE = /password|passwort|api[ _-]?key|secret|\b\d{13,19}\b/i;

interface Op {
  op: 'add' | 'update' | 'delete';
  id?: string;
  value?: string;
  [field: string]: unknown;
}

export const memory: Endpoints<EmployeeContext> = {
  'POST /ai/memory/ops': ({ records, me, now, body }) => {
    const { memory } = assistantOf(records.assistants, me.id);
    const ops = (body.ops ?? []) as Op[];
    const rejected = ops.flatMap(({ value = '' }, index) => (SENSITIVE.test(value) ? index : []));
    if (rejected.length)
      throw new Refusal(422, 'This cannot be remembered.', { code: 'ai_sensitive_value', rejected });
    const at = now.toISOString();
    for (const { op, id, ...fields } of ops) {
      const index = memory.findIndex((fact) => fact.client_id === id || String(fact.id) === id);
      const before = memory[index];
      if (op === 'add') {
        const fact = { created_at: at, updated_at: at, last_used_at: null, use_count: 0, ...fields };
        memory.push({ ...(fact as unknown as Fact), id: ++records.lastId });
      } else if (op === 'update' && before) Object.assign(before, fields, { updated_at: at });
      else if (op === 'delete' && before) memory.splice(index, 1);
    }
    return { status: true };
  },
};
