/** What a rule of the dialect is, and how records are changed wherever they stand. */

// biome-ignore lint/suspicious/noExplicitAny: what is said has another shape in each form.
export type Said = any;

type Form = (said: Said) => Said;
export type Forms = Record<string, Form>;

/** One thing that the server may say in several forms. Beside these there is its plain one. */
export interface Rule {
  /** The answers and events that say it: `GET /tasks/board`, `new_message`. */
  in: string[];
  forms: Forms;
}

export type Rules = Record<string, Rule>;

const isRecord = (value: Said): boolean =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const mapValues = (record: object, change: (value: Said) => Said): Said =>
  Object.fromEntries(Object.entries(record).map(([name, value]) => [name, change(value)]));

type Kind = (record: Said) => boolean;
type Change = (record: Said) => Said;

/** Changes all records of a kind; several changes take turns. */
export function each(isOne: Kind, ...changes: Change[]): Form {
  return (said) => {
    let count = 0;
    const walk = (value: Said): Said => {
      if (Array.isArray(value)) return value.map(walk);
      if (!isRecord(value)) return value;
      const record = mapValues(value, walk);
      return isOne(record) ? changes[count++ % changes.length]?.(record) : record;
    };
    return walk(said);
  };
}

/** Records of a kind in other forms, and in all of them by turns. */
export const eachIn = (isOne: Kind, changes: Record<string, Change>): Forms => ({
  ...mapValues(changes, (change) => each(isOne, change)),
  'by turns': each(isOne, (record) => record, ...Object.values(changes)),
});

/** The same record with other names for some of its fields. */
export const renamed = (record: object, names: Record<string, string>): Said =>
  Object.fromEntries(Object.entries(record).map(([name, value]) => [names[name] ?? name, value]));

export const without = (record: object, ...names: string[]): Said =>
  Object.fromEntries(Object.entries(record).filter(([name]) => !names.includes(name)));
