import { type RequestError, request } from '../request';

const HEARTBEAT_INTERVAL_MS = 120_000;

type TokenProvider = () => string | null;

/** Tells the employee API every two minutes that this page is still there. */
export class HeartbeatService {
  #timerId: ReturnType<typeof setInterval> | null = null;
  #tokenProvider: TokenProvider | null = null;
  #inFlight = false;

  start(tokenProvider: TokenProvider): void {
    if (this.#timerId !== null) return;
    this.#tokenProvider = tokenProvider;
    this.#timerId = setInterval(() => this.send(), HEARTBEAT_INTERVAL_MS);
    this.send();
  }

  stop(): void {
    if (this.#timerId !== null) clearInterval(this.#timerId);
    this.#timerId = null;
    this.#tokenProvider = null;
  }

  isRunning(): boolean {
    return this.#timerId !== null;
  }

  /** Sends one beat; a beat that is still under way is never doubled. */
  async send(): Promise<void> {
    if (this.#inFlight) return;
    const token = this.#tokenProvider?.();
    if (!token) {
      this.stop();
      return;
    }
    this.#inFlight = true;
    try {
      await request('/employee/heartbeat', { method: 'POST', token, evenOffline: true });
    } catch (failure) {
      // Any other failure waits for the next beat. A refusal of the former token says nothing about the present one.
      if ((failure as RequestError).status !== 401 || this.#tokenProvider?.() !== token) return;
      console.warn('[Heartbeat] 401 — stopping heartbeat loop');
      this.stop();
    } finally {
      this.#inFlight = false;
    }
  }
}

export const heartbeatService = new HeartbeatService();
