import { fire } from '../core/events';
import { leave } from '../core/window/leaving';
import { currentRoute } from '../core/window/navigation';

/** The router numbers its entries of the browser's history. */
const indexNow = (): number => history.state?.idx ?? 0;

/**
 * Lets the screen ask also before the browser's Back and Forward lead away from it. The browser tells of them when it has
 * gone already: the page returns before the router hears of it, and goes once the employee agrees. To be called once, and
 * before there is a router: the window's listeners are called in their order. Returns what to call for each route that
 * is shown.
 */
export function guardHistory(): () => void {
  let shown = { index: indexNow(), path: currentRoute().pathname };
  /** The next step is this guard's own: back to the screen, unseen by the router, or on from it. */
  let ownStep: 'return' | 'go on' | undefined;

  function guard(event: PopStateEvent): void {
    fire('screen:leaving', {});
    const step = ownStep;
    ownStep = undefined;
    if (step === 'return') event.stopImmediatePropagation();
    const distance = indexNow() - shown.index;
    if (step || distance === 0 || currentRoute().pathname === shown.path) return;

    let isAsking = false;
    let mayGo = false;
    void leave(() => {
      mayGo = true;
      if (!isAsking) return;
      ownStep = 'go on';
      history.go(distance);
    });
    if (mayGo) return;
    isAsking = true;
    event.stopImmediatePropagation();
    ownStep = 'return';
    history.go(-distance);
  }

  window.addEventListener('popstate', guard);
  return () => {
    shown = { index: indexNow(), path: currentRoute().pathname };
  };
}
