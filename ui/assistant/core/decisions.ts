import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';

/** How many actions wait on the assistant's screen. Anyone who is elsewhere is told there. */
export const waitingApprovals = createStore(() => 0);
export const useWaitingApprovals = (): number => useStore(waitingApprovals);

/** The employee's decisions on what the assistant wants to do, by the step that waits for one. */
export class Decisions {
  readonly #waiting = new Map<string, (isApproved: boolean) => void>();

  /** `onCount` hears how many steps wait. */
  constructor(private readonly onCount: (count: number) => void = () => {}) {}

  /** Whatever is stopped meanwhile is declined. */
  waitFor(step: string, signal: AbortSignal): Promise<boolean> {
    return new Promise((resolve) => {
      const decide = (isApproved: boolean) => {
        this.#waiting.delete(step);
        this.onCount(this.#waiting.size);
        resolve(isApproved);
      };
      this.#waiting.set(step, decide);
      this.onCount(this.#waiting.size);
      signal.addEventListener('abort', () => decide(false), { once: true });
    });
  }

  readonly decide = (step: string, isApproved: boolean): void => this.#waiting.get(step)?.(isApproved);
}
