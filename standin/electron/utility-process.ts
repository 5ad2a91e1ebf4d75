/*
 * Runs a script in a forked Node process and exchanges messages with it over Node's IPC channel. A
 * small module, passed as a `data:` address, gives the script its `process.parentPort`. On the
 * shell's side, the class emits the child's messages and its exit as its own events.
 */
import { type ChildProcess, fork } from 'node:child_process';
import type * as Electron from 'electron';
import { type Part, strictEmitter } from './strict-emitter';
import { strict } from './strict-object';

/** The script's end of the channel. Messages wait until the script listens. */
const parentPort = `data:text/javascript,${encodeURIComponent(`
  import { EventEmitter } from 'node:events';
  process.parentPort = new EventEmitter();
  process.parentPort.postMessage = (message) => process.send(message);
  process.parentPort.once('newListener', () =>
    process.on('message', (data) => process.parentPort.emit('message', { data, ports: [] })));
`)}`;

class UtilityProcess extends strictEmitter('UtilityProcess') implements Part<Electron.UtilityProcess> {
  readonly #child: ChildProcess;

  constructor(script: string, args: string[]) {
    super();
    // `--import` runs the module before the script, which can thus use `process.parentPort` from
    // its first line. Advanced serialization also carries values such as a `Map`.
    this.#child = fork(script, args, { execArgv: ['--import', parentPort], serialization: 'advanced' });
    this.#child.on('message', (message) => this.emit('message', message));
    this.#child.on('exit', (code) => this.emit('exit', code));
  }

  get pid(): number | undefined {
    return this.#child.pid;
  }

  postMessage(message: object): void {
    // Messages to a process that has just exited are lost.
    this.#child.send(message, () => {});
  }

  kill(): boolean {
    return this.#child.kill();
  }
}

export const utilityProcess = strict('utilityProcess', {
  fork: (script: string, args: string[] = []) => new UtilityProcess(script, args),
});
