import { cpus } from 'node:os';
import { Worker } from 'node:worker_threads';
import type { WorkerPoolStats } from '../../../bridge';

export interface Task {
  type: string;
  data: unknown;
}

export type Reply = { status: 'success'; result: unknown } | { status: 'error'; error: string };

interface Waiting {
  resolve(result: unknown): void;
  reject(error: Error): void;
}

/** Runs tasks on as many threads as there are processors, in the order of the calls. */
export class WorkerPool {
  readonly #workers: readonly PoolThread[];
  /** Longest free first. */
  readonly #free: PoolThread[];
  readonly #queue: (Task & Waiting)[] = [];

  constructor(script: URL, size = cpus().length) {
    console.log(`🚀 Initializing WorkerPool with ${size} workers`);
    this.#workers = Array.from({ length: size }, () => new PoolThread(script));
    this.#free = [...this.#workers];
    console.log(`✅ WorkerPool initialized with ${this.#workers.length} workers`);
  }

  execute(type: string, data: unknown): Promise<unknown> {
    return new Promise((resolve, reject) => {
      this.#queue.push({ type, data, resolve, reject });
      this.#dispatch();
    });
  }

  /** Returns the results in the order of the list, and fails with the first failure. */
  executeParallel(type: string, dataList: unknown[]): Promise<unknown[]> {
    return Promise.all(dataList.map((data) => this.execute(type, data)));
  }

  getStats(): WorkerPoolStats {
    return {
      totalWorkers: this.#workers.length,
      availableWorkers: this.#free.length,
      activeWorkers: this.#workers.length - this.#free.length,
      queuedTasks: this.#queue.length,
      cpuCores: cpus().length,
    };
  }

  /** Ends every thread and drops the tasks. Only for the end of the application. */
  async terminate(): Promise<void> {
    this.#queue.length = 0;
    await Promise.all(this.#workers.map((worker) => worker.end()));
  }

  #dispatch(): void {
    while (this.#free.length > 0 && this.#queue.length > 0) {
      const worker = this.#free.shift() as PoolThread;
      const { type, data, resolve, reject } = this.#queue.shift() as Task & Waiting;
      const release = () => {
        this.#free.push(worker);
        this.#dispatch();
      };
      worker.run({ type, data }).finally(release).then(resolve, reject);
    }
  }
}

/** One worker of the pool. Its thread starts with its first task, and again with the next task after a crash. */
class PoolThread {
  readonly #script: URL;
  #thread?: Worker;
  #waiting?: Waiting;

  constructor(script: URL) {
    this.#script = script;
  }

  async run(task: Task): Promise<unknown> {
    this.#thread ??= this.#start();
    const thread = this.#thread;
    return new Promise((resolve, reject) => {
      this.#waiting = { resolve, reject };
      thread.postMessage(task);
    });
  }

  async end(): Promise<void> {
    this.#thread?.removeAllListeners('exit');
    await this.#thread?.terminate();
  }

  #start(): Worker {
    const thread = new Worker(this.#script);
    let failure = new Error('The worker stopped before it had finished');
    thread.on('message', (reply: Reply) => {
      if (reply.status === 'success') this.#waiting?.resolve(reply.result);
      else this.#waiting?.reject(new Error(reply.error));
    });
    // `exit` always follows.
    thread.on('error', (error: Error) => {
      console.error('❌ Worker error:', error);
      failure = error;
    });
    thread.on('exit', (code) => {
      if (code !== 0) console.warn(`Worker stopped with exit code ${code}`);
      this.#thread = undefined;
      this.#waiting?.reject(failure);
    });
    return thread;
  }
}
