/** The notifications that a page shows itself. Electron hands them to the system; the stand-in records them. */

type NotificationEvent = 'show' | 'click' | 'close';
type Handlers = { [H in NotificationEvent as `on${H}`]: ((event: Event) => void) | null };

export interface PageNotice {
  id: number;
  title: string;
  body?: string;
  silent?: boolean | null;
}

/** What happened to a notification. */
export interface NoticeEvent {
  id: number;
  type: NotificationEvent;
}

/** The secret names of the events between the two worlds of a page. */
export const noticeEvents = (secret: string) => ({
  shown: `${secret}-notice`,
  acted: `${secret}-notice-act`,
});

export function playNotifications(secret: string): void {
  const { shown, acted } = noticeEvents(secret);
  const open = new Map<number, PageNotification>();
  let lastId = 0;

  class PageNotification extends EventTarget implements Handlers {
    static readonly permission = 'granted';
    static requestPermission = async () => 'granted';
    onshow = null;
    onclick = null;
    onclose = null;
    readonly #id = ++lastId;

    constructor(
      readonly title: string,
      { body, silent }: NotificationOptions = {},
    ) {
      super();
      open.set(this.#id, this);
      const detail: PageNotice = { id: this.#id, title, body, silent };
      document.dispatchEvent(new CustomEvent(shown, { detail }));
    }

    close(): void {
      open.delete(this.#id);
    }
  }

  document.addEventListener(acted, (event) => {
    const { id, type } = (event as CustomEvent<NoticeEvent>).detail;
    const notification: (EventTarget & Handlers) | undefined = open.get(id);
    const happened = new Event(type);
    notification?.[`on${type}`]?.(happened);
    notification?.dispatchEvent(happened);
  });
  Object.assign(window, { Notification: PageNotification });
}
