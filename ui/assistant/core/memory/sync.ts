/** What the assistant remembers is on the server as well, which hands it to the employee's other devices. */
import {
  applyMemoryOps,
  isRefusal,
  type MemoryOp,
  type ServerFact,
  serverModeSync,
} from '../../backend/client';
import { queued } from '../../backend/sync/queue';
import { assistantScope, currentScope } from '../scope';
import { readScopedJson, writeScopedJson } from '../storage';
import type { MemoryChange } from './extract';
import { type AssistantFact, loadMemoryFacts, memoryCategories, saveMemoryFacts } from './facts';

/** Changes that the server doesn't have yet, the oldest first. */
const UNSENT = 'rivive.gpt.memory.unsent.v1';
const MOST_OPS = 100;

const unsentOps = (scope: string) => readScopedJson<MemoryOp[]>(UNSENT, [], scope);

function opOf({ type, fact }: MemoryChange): MemoryOp {
  const { id, scope, category, subject, value, source, origin } = fact;
  if (type === 'deleted') return { op: 'delete', id };
  const said = { value, ...(source && { source }), origin };
  return type === 'added'
    ? { op: 'add', client_id: id, scope, category, subject, ...said }
    : { op: 'update', id, ...said };
}

const idOf = (op: MemoryOp) => (op.op === 'add' ? op.client_id : op.id);

/** What the server won't keep is not to be kept here either. */
function forget(ops: readonly MemoryOp[], scope: string): void {
  const ids = ops.map(idOf);
  const facts = loadMemoryFacts(scope);
  if (facts.some(({ id }) => ids.includes(id)))
    saveMemoryFacts(
      facts.filter(({ id }) => !ids.includes(id)),
      scope,
    );
}

/** Sends what is unsent. It fails when the server can't be reached. */
export function sendMemoryChanges(workspace = currentScope()): Promise<void> {
  const { scope, signal } = workspace;
  return queued(scope, async () => {
    for (let size = MOST_OPS; ; ) {
      signal.throwIfAborted();
      const ops = unsentOps(scope).slice(0, size);
      if (ops.length === 0) return;
      try {
        const refused = await applyMemoryOps(ops, signal);
        signal.throwIfAborted();
        forget(refused, scope);
      } catch (error) {
        if (!isRefusal(error)) throw error;
        // One of them is at fault, and must not hold up the others.
        if (ops.length > 1) {
          size = 1;
          continue;
        }
      }
      writeScopedJson(UNSENT, unsentOps(scope).slice(ops.length), scope);
    }
  });
}

/** Notes changes for the server, and sends them when it can be reached. It never fails. */
export async function syncMemoryChanges(
  changes: readonly MemoryChange[],
  workspace = currentScope(),
): Promise<void> {
  writeScopedJson(UNSENT, [...unsentOps(workspace.scope), ...changes.map(opOf)], workspace.scope);
  if (serverModeSync()) await sendMemoryChanges(workspace).catch(() => {});
}

function factOf(fact: ServerFact): AssistantFact {
  const { id, client_id, category = '', subject, value = '', source, origin } = fact;
  const scope = fact.scope === 'company' ? 'company' : 'user';
  return {
    id: client_id || `s${id}`,
    scope,
    category: memoryCategories(scope).includes(category) ? category : 'other',
    subject: subject || category || 'note',
    value,
    ...(source && { source }),
    origin: origin === 'manual' ? 'manual' : 'auto',
    createdAt: fact.created_at ?? '',
    updatedAt: fact.updated_at ?? '',
    ...(fact.last_used_at && { lastUsedAt: fact.last_used_at }),
    useCount: fact.use_count ?? 0,
  };
}

/** Takes over what the server remembers, unless it lacks changes of this device. */
export function importServerMemory(facts: readonly ServerFact[], scope = assistantScope()): void {
  if (unsentOps(scope).length === 0) saveMemoryFacts(facts.map(factOf), scope);
}
