import type { MessageTarget } from '../../../bridge';
import { resolveAssetUrl } from '../assets';
import { desktop } from '../desktop';
import { useImageUrl } from '../images';
import { shorten } from '../text';
import { DEFAULT_TOAST_OPTIONS, raiseToast, ToastCard, type ToastType } from '../toast';
import { isMainWindow } from '../window/kind';
import { getNotificationChoices, type NotificationKind } from './choices';

export interface Notice {
  /** Without one, only muting everything stops the notice. */
  kind?: NotificationKind;
  title: string;
  body: string;
  /** Key or address of a picture for the card; the system shows the application's icon. */
  icon?: string | null;
  /** In the system, a notice takes the place of an earlier one with the same tag. */
  tag?: string;
  /** Never as a card in the window. */
  osOnly?: boolean;
  silent?: boolean;
  /** The chat that a message stands in: the desktop application offers to answer there, and leads a click to it. */
  chat?: MessageTarget;
  onClick?(): void;
}

const SHOWN_IN_SYSTEM_MS = 10_000;

const CARD_TYPES: { [K in NotificationKind]?: ToastType } = {
  chat_message: 'message',
  task_chat: 'message',
  mention: 'mention',
  reaction: 'reaction',
};

const isLookedAt = () => document.visibilityState === 'visible' && document.hasFocus();

export const hasPermission = () => 'Notification' in window && Notification.permission === 'granted';

/** Whether the employee wants notices of this kind, and this is the one window that brings them. */
export function isWanted(kind?: NotificationKind): boolean {
  const choices = getNotificationChoices();
  return isMainWindow && !choices.muteAll && (!kind || choices[kind]);
}

/** Whether a notice of this kind would be a card in the window. */
export const showsInApp = (kind: NotificationKind): boolean => isLookedAt() && isWanted(kind);

let sound: HTMLAudioElement | undefined;

function playSound(): void {
  sound ??= new Audio(resolveAssetUrl('notification.wav'));
  sound.play().catch(() => {
    // A browser plays nothing before the first click into the page.
  });
}

function CardPicture({ source }: { source: string }) {
  const url = useImageUrl(source);
  return (
    url && <img src={url} alt="" className="absolute inset-x-0 top-0 size-6 rounded-full object-cover" />
  );
}

function showCard({ kind, title, body, icon, onClick }: Notice): () => void {
  const card = raiseToast({
    ...DEFAULT_TOAST_OPTIONS,
    description: (
      <ToastCard
        type={(kind && CARD_TYPES[kind]) ?? 'notice'}
        picture={icon && <CardPicture source={icon} />}
        title={title}
        description={shorten(body)}
        onClick={() => {
          onClick?.();
          card.dismiss();
        }}
      />
    ),
  });
  return card.dismiss;
}

function showInSystem({ title, body, tag, silent, chat, onClick }: Notice): () => void {
  const bridge = chat && desktop();
  if (bridge) {
    void bridge.notification.show({ ...chat, title, body, silent });
    return () => {};
  }
  const icon = resolveAssetUrl('dedive-vaza.png');
  const shown = new Notification(title, { body, tag, silent, icon, requireInteraction: true });
  setTimeout(() => shown.close(), SHOWN_IN_SYSTEM_MS);
  shown.onclick = () => {
    window.focus();
    // A window that is hidden or minimised does not come forward by that.
    desktop()?.window.focus();
    onClick?.();
    shown.close();
  };
  return () => shown.close();
}

/**
 * A card in the window that the employee looks at, else a notice of the system where it may show one. Returns the
 * operation that takes it back.
 */
export function show(notice: Notice): () => void {
  if (!isWanted(notice.kind)) return () => {};
  const silent = notice.silent || !getNotificationChoices().sound;
  if (!notice.osOnly && isLookedAt()) {
    if (!silent) playSound();
    return showCard(notice);
  }
  return hasPermission() ? showInSystem({ ...notice, silent }) : () => {};
}

/** Whether the system may show notices; asks while that is undecided. Never fails. */
export async function requestPermission(): Promise<boolean> {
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
  return hasPermission();
}
