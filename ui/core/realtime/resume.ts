/** Why everyone should request again what they show. */
export interface Resumed {
  reason: 'reconnect' | 'visibility-unhealthy' | 'visibility-away';
  /** After a return to the window: the connection's state found then, and the time away. */
  state?: string;
  awayMs?: number;
}

const QUIET_AFTER_TELLING = 5000;
const WAIT_FOR_CONNECTION = 5000;
const LONG_AWAY = 30_000;

/**
 * Decides when the screens have to load again because they may have missed events or answers. Each lost connection, sleep
 * and restart of the server ends in one notice, once the connection is back and requests can succeed. Notices are at least
 * 5 s apart: a connection that was lost and came back sooner is told at the end of that time.
 */
export class ResumeNotices {
  readonly #tell: (detail: Resumed) => void;
  #lastTold = 0;
  #interrupted = false;
  #pending: { detail: Resumed; timer: ReturnType<typeof setTimeout> } | undefined;

  constructor(tell: (detail: Resumed) => void) {
    this.#tell = tell;
  }

  /** The connection or the network was lost: something may be missed from here on. */
  interrupted(): void {
    this.#interrupted = true;
  }

  /** Events arrive again. Returns whether some may have been missed. */
  connected(): boolean {
    if (!this.#interrupted && !this.#pending) return false;
    this.#interrupted = false;
    this.#tellAt(this.#lastTold + QUIET_AFTER_TELLING, this.#pending?.detail ?? { reason: 'reconnect' });
    return true;
  }

  /** There is a network again. Until all events arrive it may take a moment more, or for ever. */
  connecting(): void {
    if (!this.#pending) this.#tellAt(Date.now() + WAIT_FOR_CONNECTION, { reason: 'reconnect' });
  }

  /** The person looks at the window again. */
  returned(state: string, awayMs: number): void {
    const now = Date.now();
    if (now < this.#lastTold + QUIET_AFTER_TELLING || this.#pending) return;
    if (state !== 'connected') {
      // The API may answer where the realtime service does not, so the wait ends.
      this.#tellAt(now + WAIT_FOR_CONNECTION, { state, awayMs, reason: 'visibility-unhealthy' });
    } else if (awayMs >= LONG_AWAY) {
      this.#tellAt(now, { state, awayMs, reason: 'visibility-away' });
    }
  }

  /** To be called when the session ends. */
  cancel(): void {
    clearTimeout(this.#pending?.timer);
    this.#pending = undefined;
  }

  #tellAt(time: number, detail: Resumed): void {
    this.cancel();
    const wait = time - Date.now();
    const tell = () => {
      this.#pending = undefined;
      this.#lastTold = Date.now();
      this.#tell(detail);
    };
    if (wait <= 0) tell();
    else this.#pending = { detail, timer: setTimeout(tell, wait) };
  }
}
