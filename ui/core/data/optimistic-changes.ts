import { inTurn } from './in-turn';
import { holdWorkspace } from './workspace';

type Id = number | string;

/** The records that a change is about. */
export type About = readonly Id[] | 'all';

type Apply<State> = (state: State) => State;

/** A browser may have six connections to a server. One stays free for whatever else the employee does meanwhile. */
const SENT_AT_ONCE = 5;

export interface OptimisticChange<State> {
  about: About;
  apply: Apply<State>;
  /** Returns the change that is true, where the server makes more of it. */
  send(): Promise<Apply<State> | unknown>;
}

interface Pending<State> extends Pick<OptimisticChange<State>, 'about' | 'apply'> {
  /** What is true of it once the server has answered; nothing where it was refused. */
  truth: Promise<Apply<State> | undefined>;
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
 * Optimistic changes: what the employee has changed and the server has not answered yet. They lie over what the server has,
 * so that a refused one is rolled back without taking others along, whatever events have changed meanwhile.
 */
export function optimisticChanges<State>({ accept, show }: Owner<State>) {
  let changes: readonly Pending<State>[] = [];

  /** Sends a change after earlier ones of the same records. */
  function begin(
    { about, apply, send }: OptimisticChange<State>,
    takeTurn: ReturnType<typeof inTurn>,
  ): Pending<State> {
    const earlier = changes.filter((other) => overlap(other.about, about)).map(({ truth }) => truth);
    const assertSameWorkspace = holdWorkspace();
    const truth = Promise.all(earlier)
      .then(() =>
        takeTurn(async () => {
          // In another workspace it would be about records that are not meant.
          assertSameWorkspace();
          return send();
        }),
      )
      .then(
        (answer) => (typeof answer === 'function' ? (answer as Apply<State>) : apply),
        () => undefined,
      );
    const pending = { about, apply, truth };
    changes = [...changes, pending];
    return pending;
  }

  /**
   * Shows changes at once and sends each after earlier ones of the same records. Returns which the server accepted. They
   * are settled together, once all are answered: each time a state is shown, every pending change is applied again, so a
   * thousand that were settled one by one would be applied a million times.
   */
  async function changeTogether(list: readonly OptimisticChange<State>[]): Promise<boolean[]> {
    const takeTurn = inTurn(SENT_AT_ONCE);
    const begun = new Set(list.map((change) => begin(change, takeTurn)));
    show();
    const truths = await Promise.all([...begun].map(({ truth }) => truth));
    changes = changes.filter((other) => !begun.has(other));
    const accepted = truths.filter((truth) => truth !== undefined);
    if (accepted.length > 0) accept((state) => accepted.reduce((now, apply) => apply(now), state));
    else show();
    return truths.map((truth) => truth !== undefined);
  }

  return {
    /** The state as the employee is to see it. */
    over: (known: State): State => changes.reduce((state, { apply }) => apply(state), known),

    changeTogether,

    /** The same for a single change. */
    async change(about: About, apply: Apply<State>, send: OptimisticChange<State>['send']): Promise<boolean> {
      const [isAccepted = false] = await changeTogether([{ about, apply, send }]);
      return isAccepted;
    },

    /** Ends once every change so far was answered. */
    async settled(): Promise<void> {
      while (changes.length > 0) await Promise.all(changes.map(({ truth }) => truth));
    },
  };
}
