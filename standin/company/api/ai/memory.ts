/*
 * Stores the facts an assistant remembers about its employee. Changes arrive as a list of
 * operations, which is checked as a whole before the first is carried out. Adding goes through
 * `remember`, which an import uses too, so both recognise a fact by its client id.
 */
import { type EmployeeContext, type Endpoints, Refusal } from '../../server/endpoints';
import { assistantOf, type Fact, isNamed } from './records';

/** What must not be remembered of anybody. */
const SENSITIVE = /password|passwort|api[ _-]?key|secret|\b\d{13,19}\b/i;

interface Op {
  op: 'add' | 'update' | 'delete';
  id?: string;
  value?: string;
  [field: string]: unknown;
}

/** Keeps a fact once, however often it is sent. */
export function remember({ records, me, now }: EmployeeContext, fields: Partial<Omit<Fact, 'id'>>): void {
  const { memory } = assistantOf(records.assistants, me.id);
  const at = now.toISOString();
  const before = memory.find(({ client_id }) => client_id === fields.client_id);
  const fact = { created_at: at, updated_at: at, last_used_at: null, use_count: 0, ...fields };
  // A known fact takes the new fields but keeps its server id, so references to it stay valid.
  if (before) Object.assign(before, fact, { id: before.id });
  else memory.push({ ...(fact as Fact), id: ++records.lastId });
}

export const memory: Endpoints<EmployeeContext> = {
  'POST /ai/memory/ops': (context) => {
    const { memory } = assistantOf(context.records.assistants, context.me.id);
    const ops = (context.body.ops ?? []) as Op[];
    // Collects positions, not values: if only the second of three is refused, this is [1].
    // Throwing before the loop below means that a refused list changes nothing.
    const rejected = ops.flatMap(({ value = '' }, index) => (SENSITIVE.test(value) ? index : []));
    if (rejected.length)
      throw new Refusal(422, 'This cannot be remembered.', { code: 'ai_sensitive_value', rejected });
    for (const { op, id, ...fields } of ops) {
      // Searched anew for each operation, because an earlier delete shifts the positions.
      const index = memory.findIndex((fact) => isNamed(fact, id));
      const before = memory[index];
      if (op === 'add') remember(context, fields);
      else if (op === 'update' && before)
        Object.assign(before, fields, { updated_at: context.now.toISOString() });
      else if (op === 'delete' && before) memory.splice(index, 1);
    }
    return { status: true };
  },
};
