import { useEffect } from 'react';
import { loadAhead } from '../core/window/ahead';
import { screens } from './screens';

/** Anyone who changes to a screen for the first time finds its code there. */
export function ScreensAhead(): null {
  useEffect(() => loadAhead(...screens.filter(({ framed }) => framed).map(({ Screen }) => Screen.load)), []);
  return null;
}
