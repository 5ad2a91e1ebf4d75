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
};
