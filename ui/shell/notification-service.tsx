import { resolveAssetUrl } from '../core/assets';
import { DEFAULT_TOAST_OPTIONS, raiseToast, ToastCard } from '../core/toast';

const SHOWN_MS = 10_000;

interface Notice {
  title: string;
  body: string;
  /** A notice takes the place of an earlier one with the same tag. */
  tag?: string;
}

const isLookedAt = () => document.visibilityState === 'visible' && document.hasFocus();

function showInSystem({ title, ...notice }: Notice): void {
  const icon = resolveAssetUrl('dedive-vaza.png');
  const shown = new Notification(title, { ...notice, icon, requireInteraction: true });
  setTimeout(() => shown.close(), SHOWN_MS);
  shown.onclick = () => {
    window.focus();
    shown.close();
  };
}

/** Notices of what happens while the employee looks elsewhere. */
export const notificationService = {
  /** Whether the system may show notices; asks while that is undecided. Never fails. */
  async requestPermission(): Promise<boolean> {
    if (!('Notification' in window)) return false;
    if (Notification.permission === 'default') {
      console.log('🔔 Requesting browser notification permission...');
      const answer = await Notification.requestPermission().catch(() => 'refused');
      console.log('🔔 Notification permission:', answer);
    } else if (Notification.permission === 'denied') {
      console.warn(
        '🔔 Browser notifications are blocked. To enable: click the lock icon in the address bar → Site settings → Notifications → Allow',
      );
    }
    return Notification.permission === 'granted';
  },

  /** A card in the window that the employee looks at, else a notice of the system where it may show one. */
  show(notice: Notice): void {
    if (isLookedAt()) {
      const description = <ToastCard type="notice" title={notice.title} description={notice.body} />;
      raiseToast({ ...DEFAULT_TOAST_OPTIONS, description });
    } else if ('Notification' in window && Notification.permission === 'granted') {
      showInSystem(notice);
    }
  },
};
