import { inThisWorkspace } from './workspace';

type Id = number | string;

/** The records that a change is about. */
export type About = readonly Id[] | 'all';

type Apply<State> = (state: State) => State;

interface Change<State> {
  apply: Apply<State>;
  about: About;
  answered: Promise<unknown>;
}

const overlap = (one: About, other: About): boolean =>
  one === 'all' || other === 'all' || one.some((id) => other.includes(id));

interface Owner<State> {
  /** Takes a change over that the server has accepted, and shows the state. */
  accept(change: Apply<State>): void;
  /** Shows the state: a change was made or refused. */
  show(): void;
}

/**
 * What the employee has changed and the server has not answered. These changes lie over what the server has, so that a
 * refused one goes without taking others along, whatever events have changed meanwhile.
 */
export function optimisticChanges<State>({ accept, show }: Owner<State>) {
  let changes: readonly Change<State>[] = [];
  return {
    /** The state as the employee is to see it. */
    over: (known: State): State => changes.reduce((state, { apply }) => apply(state), known),

    /**
     * Shows a change at once and sends it after earlier ones of the same records, beside those of others. Returns whether
     * the server accepted it. Where that makes more of it, `send` answers with the change that is true.
     */
    async change(
      about: About,
      apply: Apply<State>,
      send: () => Promise<Apply<State> | unknown>,
    ): Promise<boolean> {
      const earlier = changes.filter((other) => overlap(other.about, about)).map(({ answered }) => answered);
      // In another workspace its turn never comes: there it would be about records that are not meant.
      const answer = inThisWorkspace(Promise.all(earlier)).then(send);
      const change: Change<State> = { apply, about, answered: answer.catch(() => {}) };
      changes = [...changes, change];
      show();
      const accepted = await answer.then(
        (truth) => (typeof truth === 'function' ? (truth as Apply<State>) : apply),
        () => undefined,
      );
      changes = changes.filter((other) => other !== change);
      if (accepted) accept(accepted);
      else show();
      return accepted !== undefined;
    },

    /** Ends once every change so far was answered. */
    async settled(): Promise<void> {
      while (changes.length > 0) await Promise.all(changes.map(({ answered }) => answered));
    },
  };
}
