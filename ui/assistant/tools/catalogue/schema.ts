/** Writes a tool and its arguments as the model is told of them. */
import type { ToolDefinition } from '../../core/model';

/**
 * The types that may stand alone or be paired with null. An array is kept apart because it also
 * needs items.
 */
type Kind = 'integer' | 'number' | 'string' | 'boolean';

/**
 * The small part of JSON Schema that the tools use for one argument.
 */
interface Argument {
  /**
   * The list form means any of the named types, as in ['string', 'null'] or ['integer', 'string'].
   */
  type: Kind | 'array' | (Kind | 'null')[];
  description?: string;
  /**
   * Null must be listed here too if it is allowed, since a value has to satisfy both type and
   * enum.
   */
  enum?: (string | null)[];
  items?: { type: Kind };
  minimum?: number;
  maximum?: number;
}

type Arguments = Record<string, Argument>;

/**
 * Without a description the key is there but undefined, and JSON.stringify drops it. The same goes
 * for the helpers below.
 */
export const integer = (description?: string): Argument => ({ type: 'integer', description });
export const number = (description?: string): Argument => ({ type: 'number', description });
export const text = (description?: string): Argument => ({ type: 'string', description });
export const yesOrNo = (description?: string): Argument => ({ type: 'boolean', description });
export const oneOf = (values: string[], description?: string): Argument => ({
  type: 'string',
  enum: values,
  description,
});
/**
 * Counts start at 1, so upTo(50, …) admits 1 to 50, both included, and rules out 0.
 */
export const upTo = (maximum: number, description: string): Argument => ({
  ...integer(description),
  minimum: 1,
  maximum,
});
export const integers = (description?: string): Argument => ({
  type: 'array',
  items: { type: 'integer' },
  description,
});
export const texts = (description?: string): Argument => ({
  type: 'array',
  items: { type: 'string' },
  description,
});

/**
 * Lets an argument be null: oneOf(['low', 'high']) becomes type ['string', 'null'] with enum
 * ['low', 'high', null]. It builds a new object, so a shared constant stays as it was. Arrays work
 * too and keep their items; the cast only hides that case from the compiler. Pass an argument with
 * a single type, because one that already has a list would end up with a list inside a list.
 */
export const orNull = ({ type, enum: values, ...argument }: Argument): Argument => ({
  ...argument,
  type: [type as Kind, 'null'],
  ...(values && { enum: [...values, null] }),
});

/**
 * The name is left out because it is the key of the entry in its group; the index puts it back.
 */
export type ToolEntry = Omit<ToolDefinition, 'name'>;

/**
 * The position of an argument decides whether it must be given: the keys of the first group become
 * the required list, in their order. A key in both groups would take its schema from the second
 * and still be required. With a description alone, the tool has no properties and an empty
 * required list.
 */
export const tool = (description: string, required: Arguments = {}, optional: Arguments = {}): ToolEntry => ({
  description,
  parameters: {
    type: 'object',
    properties: { ...required, ...optional },
    required: Object.keys(required),
  },
});
