import { execFileSync } from 'node:child_process';
import type * as Electron from 'electron';
import { isHeadless } from './chromium/find';
import { type Part, strictEmitter } from './strict-emitter';

/** Set by a test. Without a display the real idle time is unknown. */
let idleSeconds: number | undefined = isHeadless ? 0 : undefined;

export function setIdleTime(seconds: number): void {
  idleSeconds = seconds;
}

class PowerMonitor extends strictEmitter('powerMonitor') implements Part<Electron.PowerMonitor> {
  getSystemIdleTime(): number {
    return idleSeconds ?? Math.floor(Number(execFileSync('xprintidle', { encoding: 'utf8' })) / 1000);
  }
}

export const powerMonitor = new PowerMonitor();
