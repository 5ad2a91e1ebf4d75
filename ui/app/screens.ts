import { matchPath } from 'react-router';
import { onDemand } from '../core/on-demand';
import { SCREENS } from './routes';

/** Two routes to one screen share it: it stays as it is while the address changes between them. */
const shared = new Map(SCREENS.map(({ load }) => [load, onDemand(load)]));
export const screens = SCREENS.map((route) => ({
  ...route,
  Screen: shared.get(route.load) ?? onDemand(route.load),
}));

export const screenAt = (path: string) => screens.find((screen) => matchPath(screen.path, path));
