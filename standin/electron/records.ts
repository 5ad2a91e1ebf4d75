import type { Choices, RecordedCalls } from './control';

type Member = keyof RecordedCalls;

const calls: { member: Member; args: unknown[] }[] = [];
const choices: Choices[] = [];

/** Records a call that the shell cannot carry out. */
export function record<M extends Member>(member: M, ...args: RecordedCalls[M]): void {
  calls.push({ member, args });
}

export const callsOf = <M extends Member>(member: M): RecordedCalls[M][] =>
  calls.filter((call) => call.member === member).map(({ args }) => args as RecordedCalls[M]);

export function choose(choice: Choices): void {
  choices.push(choice);
}

/** Returns the next choice for a dialog or menu of this kind. */
export function takeChoice(kind: keyof Choices): string | undefined {
  const next = choices.find((choice) => choice[kind] !== undefined);
  const chosen = next?.[kind];
  if (next) delete next[kind];
  return chosen;
}
