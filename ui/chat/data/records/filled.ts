/**
 * The first of several lists that holds something: the server has several names for some lists, and may send an empty one
 * beside the one that it means.
 */
export const filled = <T>(...lists: (readonly T[] | undefined)[]): readonly T[] =>
  lists.find((list) => Array.isArray(list) && list.length > 0) ?? [];
