import { Suspense, useEffect } from 'react';
import type { StorageSettings } from '../../bridge';
import { Z_INDEX } from '../core/config';
import { desktop } from '../core/desktop';
import { OfflineNotice, useOnlineStatus } from '../core/network';
import { loadPart, onDemand } from '../core/on-demand';
import { PusherProvider } from '../core/realtime';
import { useAuthContext } from '../core/session';
import { Toaster } from '../core/toast';
import { isMainWindow } from '../core/window-kind';
import { ActivityProvider } from '../shell/activity/ActivityProvider';
import { DiagnosticPanelToggle } from '../shell/notices/DiagnosticPanelToggle';
import { ShowToastListener } from '../shell/ShowToastListener';
import { AboutDialogHost } from './AboutDialogHost';
import { AppRouter } from './AppRouter';

const NotificationsHost = onDemand(
  async () => (await import('../shell/notices/NotificationsHost')).NotificationsHost,
);

const WebBRBReminder = onDemand(
  async () => (await import('../attendance/work-time/WebBRBReminder')).WebBRBReminder,
);

/** Leaves the first screen time to appear before the system asks its question. */
const PERMISSION_DELAY = 1000;

async function askForNotifications(): Promise<void> {
  const { notificationService } = await loadPart(() => import('../shell/notification-service'));
  await notificationService.requestPermission();
}

async function showPicturesFrom(store: StorageSettings): Promise<void> {
  const { imageCache } = await loadPart(() => import('../core/images/image-cache'));
  imageCache.setStorageSettings(store);
}

function OfflineBanner() {
  if (useOnlineStatus()) return null;
  return (
    <div className="fixed inset-x-0 top-0" style={{ zIndex: Z_INDEX.OFFLINE_BANNER }}>
      <OfflineNotice />
    </div>
  );
}

/**
 * What stays mounted in every window, signed in or not. Each piece decides for itself whether to act, and what only a
 * signed-in employee needs of it is loaded after the sign-in.
 */
export function App() {
  const { token, employee, profileData, loginCompleted } = useAuthContext();
  const company_id = profileData?.employee?.company_id;
  const user = employee && profileData?.employee ? { id: employee.id, company_id } : null;

  useEffect(() => {
    if (!profileData) return;
    const { storageSettings } = profileData;
    const { key, secret } = storageSettings ?? {};
    if (!storageSettings) {
      console.warn('[APP] Cannot initialize imageCache - storageSettings not available');
    } else if (key && secret) {
      // A restored profile has neither until it is refreshed.
      showPicturesFrom({ ...storageSettings, key, secret });
    }
  }, [profileData]);

  useEffect(() => {
    if (isMainWindow && loginCompleted && employee) setTimeout(askForNotifications, PERMISSION_DELAY);
  }, [loginCompleted, employee]);

  return (
    <PusherProvider user={user} token={token} loginCompleted={loginCompleted}>
      <OfflineBanner />
      <AboutDialogHost />
      <DiagnosticPanelToggle />
      <Suspense>{isMainWindow && loginCompleted && <NotificationsHost />}</Suspense>
      <ShowToastListener />
      <Toaster />
      {/* The desktop process reminds by itself. */}
      <Suspense>{!desktop() && isMainWindow && loginCompleted && <WebBRBReminder />}</Suspense>
      <ActivityProvider>
        <AppRouter />
      </ActivityProvider>
    </PusherProvider>
  );
}
