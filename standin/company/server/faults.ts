/** Troubles ordered for coming requests: the network and the server at their worst, on demand. */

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

const escaped = (text: string) => text.replace(/[.+?^${}()|[\]\\]/g, '\\$&');

export const matchesPath = (pattern: string, path: string) =>
  new RegExp(`${escaped(pattern).replaceAll('*', '.*')}$`).test(path);

export class Faults {
  waiting: (Fault & { times: number })[] = [];

  order(fault: Fault): void {
    this.waiting.push({ times: 1, ...fault });
  }

  /** The trouble that meets this request, if any. */
  take(method: string, path: string): Fault | undefined {
    const fault = this.waiting.find(
      (candidate) => (candidate.method ?? method) === method && matchesPath(candidate.path, path),
    );
    if (fault && --fault.times === 0) this.waiting = this.waiting.filter((other) => other !== fault);
    return fault;
  }

  clear(): void {
    this.waiting = [];
  }
}
