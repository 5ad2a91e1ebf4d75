import { local } from '../../core/storage/local';
import { assistantScope } from './scope';

/** What the assistant keeps on the machine of one employee at one company. Work that takes time names the scope in which it began. */
export const readScopedJson = <Value>(base: string, fallback: Value, scope = assistantScope()): Value =>
  local.getJson<Value>(`${base}:${scope}`) ?? fallback;

export const writeScopedJson = (base: string, value: unknown, scope = assistantScope()): boolean =>
  local.setJson(`${base}:${scope}`, value);

/** For whom something is kept under a name, at whichever company. */
export const scopesOf = (base: string): string[] =>
  Object.keys(localStorage).flatMap((key) => (key.startsWith(`${base}:`) ? key.slice(base.length + 1) : []));

/** An id made on this device: the moment, and what tells two of the same moment apart. */
export const newId = (radix = 10): string =>
  `${Date.now().toString(radix)}-${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`;
