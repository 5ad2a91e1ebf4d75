/**
 * To an employee the tabs of a browser are one device: what was declined in one goes away in all, and who talks in one is
 * not called in the others.
 */
const DECLINED = 'declined calls';
const LOCK = 'rivive-in-call';

/** Tells the other tabs that this one takes part in a call, until the function that it gives back is called. */
export function holdCall(): () => void {
  let end = () => {};
  const over = new Promise<void>((resolve) => {
    end = resolve;
  });
  // Pages without encryption have no locks.
  navigator.locks?.request(LOCK, { mode: 'shared' }, () => over).catch(() => {});
  return end;
}

/** Whether any tab, this one included, takes part in a call. */
export async function isCallHeld(): Promise<boolean> {
  const { held } = (await navigator.locks?.query()) ?? {};
  return held?.some(({ name }) => name === LOCK) ?? false;
}

/** Tells the other tabs which calls are declined here, and hears it from them. */
export function shareDeclined(heard: (id: number) => void) {
  const tabs = new BroadcastChannel(DECLINED);
  tabs.onmessage = ({ data }) => heard(data);
  return { tell: (id: number) => tabs.postMessage(id), close: () => tabs.close() };
}
