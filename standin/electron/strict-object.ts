/** Read from every object by `await` and `JSON`. */
const COMMON = new Set(['then', 'toJSON']);

/** The same object, except that reading a missing member throws with its name. */
export function strict<T extends object>(name: string, object: T): T {
  return new Proxy(object, {
    get(target, key, receiver) {
      if (typeof key === 'symbol' || key in target || COMMON.has(key))
        return Reflect.get(target, key, receiver);
      throw new Error(`The stand-in shell has no ${name}.${key}`);
    },
  });
}
