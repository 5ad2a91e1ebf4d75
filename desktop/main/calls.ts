import { refuseRequests } from './unavailable';

export function setupCallHandlers(): void {
  refuseRequests('call:showRingWindow', 'call:closeRingWindow', 'call:ringAction', 'call:setActive');
}

export function closeRingWindow(): void {}

export async function endActiveCallOnQuit(): Promise<void> {}
