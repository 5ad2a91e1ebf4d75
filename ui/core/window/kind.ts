import { desktop } from '../desktop';

const MEMORY = 'window_kind';

/** The desktop process opens the main window without a route and every other window with its own. */
function decide(): boolean {
  if (!desktop()) return !['/popout-chat', '/call-ring'].includes(location.pathname);
  // A page that is loaded again has the route of its last screen in the address.
  const known = sessionStorage.getItem(MEMORY);
  const isMain = known ? known === 'main' : location.hash === '';
  sessionStorage.setItem(MEMORY, isMain ? 'main' : 'other');
  return isMain;
}

/** Only the main window notifies, counts on the application's icon and sends what waits; the others stay quiet. */
export const isMainWindow = decide();
