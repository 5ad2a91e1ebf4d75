import { local } from '../../core/storage/local';
import { assistantScope } from './stay';

/** What the assistant keeps on the machine of one employee at one company. Work that takes time names the scope in which it began. */
export const readScopedJson = <Value>(base: string, fallback: Value, scope = assistantScope()): Value =>
  local.getJson<Value>(`${base}:${scope}`) ?? fallback;

export const writeScopedJson = (base: string, value: unknown, scope = assistantScope()): boolean =>
  local.setJson(`${base}:${scope}`, value);
