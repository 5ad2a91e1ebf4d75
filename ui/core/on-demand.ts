import { type ComponentType, createElement, lazy, useState } from 'react';
import { desktop } from './desktop';
import { sleep } from './request';
import { loadAhead } from './window/ahead';

const PAUSE = 2000;

/** Any answer counts: anyone who gives one has the interface, so a part that fails to load once more is broken or gone. */
const isServed = (): Promise<boolean> =>
  fetch(location.href, { method: 'HEAD', cache: 'no-store' }).then(
    () => true,
    () => false,
  );

/** Neither React nor every browser asks again for a part that did not come: only a page that is loaded anew does. */
export class MissingPart extends Error {}

/**
 * Loads a part of the interface. To a browser it comes over the network: while that is gone the part is waited for, as a
 * failure would take the whole page with it.
 */
export async function loadPart<Part>(load: () => Promise<Part>): Promise<Part> {
  const isBrowser = !desktop();
  // Chromium up to 150 never asks again for a module that did not come.
  while (isBrowser && !navigator.onLine && !(await isServed())) await sleep(PAUSE);
  for (let isLastTry = !isBrowser; ; ) {
    try {
      return await load();
    } catch (error) {
      if (isLastTry) throw new MissingPart(String(error));
    }
    isLastTry = await isServed();
    if (!isLastTry) await sleep(PAUSE);
  }
}

interface Part<Props> {
  /** The component itself, if it was loaded ahead. */
  loaded?: ComponentType<Props>;
  awaited: ComponentType<Props>;
}

function DrawnPart<Props>({ part: { loaded, awaited }, props }: { part: Part<Props>; props: Props }) {
  // For as long as it is drawn it stays one or the other: React would begin the part anew.
  const [Component] = useState(() => loaded ?? awaited);
  return createElement(Component as ComponentType<object>, props as object);
}

interface DemandOptions {
  /** A press opens it: the code comes soon after that of the place with the press. */
  ahead?: boolean;
}

/**
 * A component whose code is loaded when it is first drawn, or ahead of that by `load`. It needs a `Suspense` above it.
 * What React has to wait for it shows no sooner than 300 ms after the picture without it, so that what was loaded ahead
 * is drawn without `lazy`.
 */
export function onDemand<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  { ahead }: DemandOptions = {},
) {
  const awaited = lazy(async () => ({ default: await loadPart(load) }));
  const part: Part<Props> = { awaited: awaited as unknown as ComponentType<Props> };
  const loadPartAhead = async () => {
    part.loaded = await load();
  };
  if (ahead) loadAhead(loadPartAhead);
  return Object.assign((props: Props) => createElement(DrawnPart<Props>, { part, props }), {
    load: loadPartAhead,
    /** Else it takes a while until it shows. */
    isLoaded: () => part.loaded !== undefined,
  });
}
