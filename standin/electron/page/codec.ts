/** Writes values as text for the way between a page's preload script and the desktop process. */

/** Node and Chromium convert bytes in different ways. */
export interface ByteText {
  encode(bytes: Uint8Array): string;
  /**
   * The result must fill its buffer from offset 0, because `decodeMarked` hands on
   * `content.buffer` whole.
   */
  decode(text: string): Uint8Array<ArrayBuffer>;
}

/** A value that JSON cannot hold is written as an object with this key. */
const MARK = '$';

type Marked =
  | { [MARK]: 'undefined' }
  | { [MARK]: 'number'; value: string }
  | { [MARK]: 'date'; value: number }
  | { [MARK]: 'bytes'; type: string; value: string }
  | { [MARK]: 'map' | 'set'; value: unknown[] }
  | { [MARK]: 'object'; value: Record<string, unknown> };

/**
 * `encode` turns a value into a tree that JSON can hold, and `decode` reverses it branch by
 * branch, so a new mark needs a case on both sides. The two ends may convert bytes by different
 * means as long as they agree on the text.
 */
export function makeCodec(bytes: ByteText) {
  const encode = (value: unknown): unknown => {
    switch (typeof value) {
      case 'string':
      case 'boolean':
        return value;
      case 'undefined':
        return { [MARK]: 'undefined' };
      case 'number':
        // JSON would write NaN and the infinities as null. Infinity goes as the string 'Infinity',
        // which `Number` reads back.
        return Number.isFinite(value) ? value : { [MARK]: 'number', value: String(value) };
      case 'object':
        return value === null ? null : encodeObject(value);
      default:
        throw new Error('An object could not be cloned.');
    }
  };

  const encodeObject = (value: object): unknown => {
    if (Array.isArray(value)) return value.map(encode);
    if (value instanceof Date) return { [MARK]: 'date', value: value.getTime() };
    // Spreading a map gives [key, value] lists, so keys are encoded like values and need not be
    // strings.
    if (value instanceof Map) return { [MARK]: 'map', value: [...value].map(encode) };
    if (value instanceof Set) return { [MARK]: 'set', value: [...value].map(encode) };
    if (value instanceof ArrayBuffer)
      return { [MARK]: 'bytes', type: 'ArrayBuffer', value: bytes.encode(new Uint8Array(value)) };
    if (ArrayBuffer.isView(value)) {
      // A view may cover part of its buffer: offset 1 and length 2 in a buffer of four bytes send
      // just those two.
      const content = new Uint8Array(value.buffer, value.byteOffset, value.byteLength);
      // '[object Float64Array]' becomes 'Float64Array', the global name by which `decodeMarked`
      // finds the constructor.
      const type = Object.prototype.toString.call(value).slice(8, -1);
      return { [MARK]: 'bytes', type, value: bytes.encode(content) };
    }
    const fields = Object.fromEntries(Object.entries(value).map(([key, field]) => [key, encode(field)]));
    // A field named `$` would read as a mark on arrival, so `{ $: 'date', value: 0 }` goes as `{
    // $: 'object', value: { $: 'date', value: 0 } }`.
    return MARK in fields ? { [MARK]: 'object', value: fields } : fields;
  };

  // Does not look for a mark among the fields it is given, so the content of an 'object' mark
  // keeps its own `$`.
  const decodeFields = (fields: object) =>
    Object.fromEntries(Object.entries(fields).map(([key, field]) => [key, decode(field)]));

  const decode = (value: unknown): unknown => {
    if (typeof value !== 'object' || value === null) return value;
    if (Array.isArray(value)) return value.map(decode);
    return MARK in value ? decodeMarked(value as Marked) : decodeFields(value);
  };

  const decodeMarked = (marked: Marked): unknown => {
    switch (marked[MARK]) {
      case 'undefined':
        return undefined;
      case 'number':
        return Number(marked.value);
      case 'date':
        return new Date(marked.value);
      case 'map':
        return new Map(marked.value.map(decode) as [unknown, unknown][]);
      case 'set':
        return new Set(marked.value.map(decode));
      case 'object':
        return decodeFields(marked.value);
      case 'bytes': {
        const content = bytes.decode(marked.value);
        if (marked.type === 'Uint8Array') return content;
        if (marked.type === 'ArrayBuffer') return content.buffer;
        const View = globalThis[marked.type as 'Float32Array'];
        return new View(content.buffer);
      }
    }
  };

  return {
    pack: (value: unknown): string => JSON.stringify(encode(value)),
    unpack: (text: string): unknown => decode(JSON.parse(text)),
  };
}
