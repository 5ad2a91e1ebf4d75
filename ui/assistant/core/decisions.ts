/** The employee's decisions on what the assistant wants to do, by the step that waits for one. */
export class Decisions {
  readonly #waiting = new Map<string, (isApproved: boolean) => void>();

  /** Whatever is stopped meanwhile is declined. */
  waitFor(step: string, signal: AbortSignal): Promise<boolean> {
    return new Promise((resolve) => {
      const decide = (isApproved: boolean) => {
        this.#waiting.delete(step);
        resolve(isApproved);
      };
      this.#waiting.set(step, decide);
      signal.addEventListener('abort', () => decide(false), { once: true });
    });
  }

  readonly decide = (step: string, isApproved: boolean): void => this.#waiting.get(step)?.(isApproved);
}
