/** Chance for the tests: the same for the same seed. */

/** Numbers from 0 to below 1. */
export type Random = () => number;

export function randomFrom(seed: number): Random {
  let state = seed;
  return () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return state / 2 ** 32;
  };
}

export const pick = <Choice>(random: Random, choices: readonly Choice[]): Choice =>
  choices[Math.floor(random() * choices.length)] as Choice;

export const several = <Made>(random: Random, most: number, make: () => Made): Made[] =>
  Array.from({ length: 1 + Math.floor(random() * most) }, make);
