const MAX_LOGIN_ATTEMPTS = 5;
const LOGIN_ATTEMPT_WINDOW_MS = 60_000;
const LOGIN_LOCKOUT_MS = 30_000;

const refusal = (ms: number) =>
  new Error(`Too many login attempts. Please wait ${Math.ceil(ms / 1000)} seconds.`);

/** Counts password sign-ins that follow each other closely and refuses the sixth and later ones for a while. */
export class AttemptLimit {
  #count = 0;
  #lastAttempt = 0;
  #lockedUntil = 0;

  /** Counts an attempt, or fails with the text for the person who must wait. */
  count(now: number): void {
    if (this.#lockedUntil > now) throw refusal(this.#lockedUntil - now);
    if (now - this.#lastAttempt > LOGIN_ATTEMPT_WINDOW_MS) this.#count = 0;
    this.#count++;
    this.#lastAttempt = now;
    if (this.#count <= MAX_LOGIN_ATTEMPTS) return;
    this.#lockedUntil = now + LOGIN_LOCKOUT_MS;
    console.warn('[AUTH-009] Too many login attempts, locked');
    throw refusal(LOGIN_LOCKOUT_MS);
  }

  giveBack(): void {
    if (this.#count > 0) this.#count--;
  }

  /** A sign-in succeeded: the next attempt starts a new run. */
  end(): void {
    this.#count = 0;
    this.#lockedUntil = 0;
  }
}
