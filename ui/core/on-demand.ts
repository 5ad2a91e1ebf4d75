import { type ComponentType, lazy } from 'react';
import { desktop } from './desktop';
import { sleep } from './request';

const PAUSE = 2000;

/** Any answer counts: whoever gives one has the interface, so a part that fails to load once more is broken or gone. */
const isServed = (): Promise<boolean> =>
  fetch(location.href, { method: 'HEAD', cache: 'no-store' }).then(
    () => true,
    () => false,
  );

/**
 * Loads a part of the interface. To a browser it comes over the network: while that is gone the part is waited for, as a
 * failure would take the whole page with it.
 */
export async function loadPart<Part>(load: () => Promise<Part>): Promise<Part> {
  for (let isLastTry = Boolean(desktop()); ; ) {
    try {
      return await load();
    } catch (error) {
      if (isLastTry) throw error;
    }
    isLastTry = await isServed();
    if (!isLastTry) await sleep(PAUSE);
  }
}

/** A component whose code is loaded when it is first drawn. It needs a `Suspense` above it. */
export const onDemand = <Props extends object>(load: () => Promise<ComponentType<Props>>) =>
  lazy(async () => ({ default: await loadPart(load) }));
