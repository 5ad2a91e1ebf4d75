import { useCallback } from 'react';
import { useSearchParams } from 'react-router';
import type { MessageTarget } from '../../../bridge';
import { desktop } from '../desktop';

declare global {
  interface Window {
    /** What the last chat notice that was clicked is about, until the chat screen takes it. */
    __pendingChatDeepLink?: MessageTarget;
  }
}

interface Router {
  navigate(to: string, options?: { replace?: boolean }): void;
}

let router: Router | undefined;

/** The application root hands over the router of the page once, when it is made. */
export function setRouter(made: Router): void {
  router = made;
}

/** Goes to a route from anywhere, plain modules included. */
export function navigate(to: string, options?: { replace?: boolean }): void {
  router?.navigate(to, options);
}

/** What was asked for before anybody had signed in. */
let wanted: string | undefined;

/** Keeps the address for the next sign-in. */
export function keepWantedRoute(): void {
  const { pathname, search } = currentRoute();
  wanted = pathname + search;
}

/** Goes where the address led that brought the employee to the sign-in, else home. */
export function enterWantedRoute(): void {
  navigate(wanted ?? '/');
  wanted = undefined;
}

/** Path and query of the current route: in the fragment inside the desktop application, else in the address. */
export function currentRoute(): { pathname: string; search: string } {
  const { hash, pathname, search } = window.location;
  if (!desktop()) return { pathname, search };
  const route = new URL(hash.slice(1) || '/', 'http://route');
  return { pathname: route.pathname, search: route.search };
}

/**
 * One parameter in the query of the route, and the operation that changes it, in place of the present history entry unless
 * Back should lead to that; an empty value takes it out. `insteadOf` names a parameter that goes with each change.
 */
export function useRouteParameter(name: string, insteadOf?: string) {
  const [query, setQuery] = useSearchParams();
  const change = useCallback(
    (value: string, { replace } = { replace: true }) =>
      setQuery(
        (current) => {
          const next = new URLSearchParams(current);
          if (value) next.set(name, value);
          else next.delete(name);
          if (insteadOf) next.delete(insteadOf);
          return next;
        },
        { replace },
      ),
    [name, insteadOf, setQuery],
  );
  return [query.get(name) ?? '', change] as const;
}
