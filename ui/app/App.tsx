import { Z_INDEX } from '../core/config';
import { OfflineNotice, useOnlineStatus } from '../core/network';
import { PusherProvider } from '../core/realtime';
import { useAuthContext } from '../core/session';
import { Toaster } from '../core/toast';
import { AppRouter } from './AppRouter';

/**
 * In the top bar, where there is one, beside the bell and what else stands in its corner: anywhere else a toast would lie on
 * the controls of a screen. Those of a call are in its own bar, and the toasts below them.
 */
const TOASTS =
  'sm:in-[body:has([data-top-corner])]:top-0.5 sm:in-[body:has([data-top-corner])]:right-[anchor(--top-corner_left,7.5rem)] in-[body:has([data-call-bar])]:top-18!';

/** The notice of a lost network at the top of the window, and the toasts below it. */
function Notices() {
  const isOnline = useOnlineStatus();
  return (
    <>
      {!isOnline && (
        <div className="fixed inset-x-0 top-0" style={{ zIndex: Z_INDEX.OFFLINE_BANNER }}>
          <OfflineNotice />
        </div>
      )}
      <Toaster className={isOnline ? TOASTS : `mt-9 ${TOASTS}`} />
    </>
  );
}

/** What every window has, whatever it shows. What the areas do beside their screens stands in `background.ts`. */
export function App() {
  const { token, employee, profileData, loginCompleted } = useAuthContext();
  const company_id = profileData?.employee?.company_id;
  const user = employee && profileData?.employee ? { id: employee.id, company_id } : null;
  return (
    <PusherProvider user={user} token={token} loginCompleted={loginCompleted}>
      <Notices />
      <AppRouter />
    </PusherProvider>
  );
}
