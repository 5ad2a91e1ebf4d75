/** Troubles ordered for coming requests: the network and the server at their worst, on demand. */
import { setTimeout as sleep } from 'node:timers/promises';
import { chances } from '../chance';

export interface Fault {
  /** Every method where none is given. */
  method?: string;
  /** The end of the path; `*` stands for anything. */
  path: string;
  /** How many requests it meets: 1 where it is not given, and with 0 all until the faults are forgotten. */
  times?: number;
  delayMs?: number;
  /** Answers with this status, and `body`, in place of the endpoint. */
  status?: number;
  body?: object;
  /** Breaks the connection: on the request, or once it is carried out, so that only the answer is lost. */
  cut?: 'request' | 'answer';
}

/** Troubles that meet requests by chance; the same seed brings them to the same requests. */
export interface Weather {
  seed: string;
  /** As of a fault. */
  path: string;
  /** The longest delay. */
  delayMs: number;
  /** Shares of the requests, from 0 to 1: refused with a 503, and broken before or after they are carried out. */
  refuse: number;
  cut: number;
  /** The longest time by which realtime events come late. Those of one channel keep their order. */
  eventsMs: number;
}

const escaped = (text: string) => text.replace(/[.+?^${}()|[\]\\]/g, '\\$&');

export const matchesPath = (pattern: string, path: string) =>
  new RegExp(`${escaped(pattern).replaceAll('*', '.*')}$`).test(path);

export class Faults {
  waiting: (Fault & { times: number })[] = [];

  weather: Weather | null = null;
  /** How often each request and each channel was met since the weather began. */
  private met = new Map<string, number>();
  /** By channel, the last event on its way. */
  private late = new Map<string, Promise<void>>();

  change(weather: Weather): void {
    this.weather = weather;
    this.met.clear();
  }

  order(fault: Fault): void {
    this.waiting.push({ times: 1, ...fault });
  }

  /** The trouble that meets this request, if any. */
  take(method: string, path: string): Fault | undefined {
    const fault = this.waiting.find(
      (candidate) => (candidate.method ?? method) === method && matchesPath(candidate.path, path),
    );
    if (fault && --fault.times === 0) this.waiting = this.waiting.filter((other) => other !== fault);
    return fault ?? this.byChance(method, path);
  }

  /** Sends an event at once, or as late as it has to be and the weather has it. */
  deliver(channel: string, send: () => void, lateMs = 0): void {
    const longest = this.weather?.eventsMs ?? 0;
    const before = this.late.get(channel);
    if (!longest && !lateMs && !before) {
      send();
      return;
    }
    const delay = lateMs + (longest && this.draw(channel)[0] * longest);
    const wait = sleep(delay, undefined, { ref: false });
    const sent = Promise.all([before, wait]).then(() => {
      send();
      if (this.late.get(channel) === sent) this.late.delete(channel);
    });
    this.late.set(channel, sent);
  }

  /** The luck of a request or an event, which is another one each time. */
  private draw(name: string): [number, number] {
    const times = (this.met.get(name) ?? 0) + 1;
    this.met.set(name, times);
    return chances(`${this.weather?.seed} ${name} ${times}`);
  }

  private byChance(method: string, path: string): Fault | undefined {
    const { weather } = this;
    if (!weather || !matchesPath(weather.path, path)) return;
    const [wait, fate] = this.draw(`${method} ${path}`);
    const delayMs = Math.round(wait * weather.delayMs);
    if (fate < weather.refuse) return { path, delayMs, status: 503 };
    if (fate < weather.refuse + weather.cut / 2) return { path, delayMs, cut: 'request' };
    if (fate < weather.refuse + weather.cut) return { path, delayMs, cut: 'answer' };
    return { path, delayMs };
  }

  clear(): void {
    this.waiting = [];
    this.weather = null;
  }
}
