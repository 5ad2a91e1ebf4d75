import { type ReactNode, useContext, useEffect, useMemo } from 'react';
import { UNSAFE_NavigationContext as NavigationContext, type Navigator, useLocation } from 'react-router';
import { leave } from '../core/window/leaving';
import { currentRoute } from '../core/window/navigation';
import { guardHistory } from './leave-by-history';

const routeShown = guardHistory();

/** Lets the screen ask before a link or a command leads away from it. This router has no hook for that. */
export function LeaveGuard({ children }: { children: ReactNode }) {
  const context = useContext(NavigationContext);
  const location = useLocation();
  // biome-ignore lint/correctness/useExhaustiveDependencies: each location is an entry of the history
  useEffect(routeShown, [location]);
  const guarded = useMemo(() => {
    const { navigator } = context;
    const ask =
      (go: Navigator['push']): Navigator['push'] =>
      (to, ...rest) => {
        const path = typeof to === 'string' ? to.split(/[?#]/, 1)[0] : to.pathname;
        if (!path || path === currentRoute().pathname) go(to, ...rest);
        else void leave(() => go(to, ...rest));
      };
    return {
      ...context,
      navigator: {
        createHref: navigator.createHref,
        encodeLocation: navigator.encodeLocation,
        go: (delta: number) => void leave(() => navigator.go(delta)),
        push: ask(navigator.push),
        replace: ask(navigator.replace),
      },
    };
  }, [context]);
  return <NavigationContext value={guarded}>{children}</NavigationContext>;
}
