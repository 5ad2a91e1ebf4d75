import { type Clock, systemClock } from '../utils/clock';

/** So far apart, two clocks still agree: the servers' answers take their time, and tell whole seconds. */
const TOLERANCE_MS = 5000;

/**
 * The time at the company, as its servers give it with every answer. This machine's own clock may be hours wrong, and may
 * be set while somebody is at work.
 */
export class CompanyClock implements Clock {
  readonly steady = systemClock.steady;
  readonly after = systemClock.after;
  readonly every = systemClock.every;
  #known = { time: Date.now(), machine: Date.now(), steady: systemClock.steady() };

  now(): number {
    const { time, machine, steady } = this.#known;
    // The steady clock stands still while the machine sleeps, the other one falls behind when it is set back.
    return time + Math.max(Date.now() - machine, this.steady() - steady);
  }

  /** Takes the `Date` header of a server's answer. */
  sync(date: string | null): void {
    const time = Date.parse(date ?? '');
    if (Number.isNaN(time) || Math.abs(time - this.now()) < TOLERANCE_MS) return;
    console.warn(`[CompanyClock] This machine's clock is off by ${Math.round((Date.now() - time) / 1000)} s`);
    this.#known = { time, machine: Date.now(), steady: systemClock.steady() };
  }

  /** When something happened that was written down by this machine's clock. */
  fromMachine(instant: number): number {
    return instant + this.now() - Date.now();
  }
}

export const companyClock = new CompanyClock();
