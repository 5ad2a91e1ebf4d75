import { EventEmitter } from 'node:events';
import { strict } from './strict-object';

/** Some members of one of Electron's emitting classes. */
export type Part<Played> = Partial<Omit<Played, keyof EventEmitter>>;

/** A base for emitting classes whose missing members throw, by a guard at the end of the prototype chain. */
export function strictEmitter(name: string): typeof EventEmitter {
  const Base = class extends EventEmitter {};
  Object.setPrototypeOf(Base, strict(name, EventEmitter));
  Object.setPrototypeOf(Base.prototype, strict(name, Object.create(EventEmitter.prototype)));
  return Base as typeof EventEmitter;
}
