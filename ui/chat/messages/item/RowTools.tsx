/*
 * Floats the quick action bar, the menu and the emoji picker over one message. The row passes its
 * events in through the handle; these start or stop one timer that shows or hides the bar, while
 * `open` holds the menu or the picker. Showing any of them fires a window event at which the other
 * rows put their bars away. Nothing is drawn while the message cannot be acted on or nobody is at
 * it.
 */
import { Ellipsis, Forward, MessageSquareReply, SmilePlus } from 'lucide-react';
import {
  type FocusEvent,
  type MouseEvent,
  type PointerEvent,
  type ReactNode,
  type Ref,
  Suspense,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import type { Id } from '../../../../bridge';
import { cn } from '../../../core/controls';
import { EmojiPicker } from '../../../core/emoji';
import { EmojiImage } from '../../../core/emoji/emoji-images';
import { fire, listen } from '../../../core/events';
import { ActionsMenu, type MenuAnchor, type MenuEntry } from './ActionsMenu';
import { placeEmojiPicker, type Rect } from './placement';
import type { MessageItemProps } from './types';
import { useOutsidePress } from './use-outside-press';

declare module '../../../core/events' {
  interface WindowEvents {
    /** One message of the window shows its tools; all others put their bars away. */
    'chatmessage:hover-active': Id;
  }
}

/**
 * Has to match the key declared in `WindowEvents` above, which gives `fire` and `listen` the type
 * of the payload.
 */
export const MESSAGE_HOVER_EVENT = 'chatmessage:hover-active';

const QUICK_REACTIONS = ['👍', '✅', '😂'];

/**
 * Milliseconds, as are the next two. A pointer that merely crosses a row is gone before the bar
 * appears.
 */
const SHOW_AFTER = 100;
const HIDE_AFTER = 50;
/**
 * Longer than from the row itself, because the bar can stick out above the row and is easily left
 * by accident.
 */
const HIDE_AFTER_BAR = 100;

/** Where somebody moved the pointer last. */
let movedTo: Pick<MouseEvent, 'clientX' | 'clientY'> | undefined;
// One listener for all rows, added when the module loads and kept for good. On the window in the
// capture phase it runs ahead of handlers further down, so none of them can stop it.
window.addEventListener(
  'pointermove',
  (event) => {
    movedTo = event;
  },
  { capture: true },
);

/** Every new message moves the rows under a pointer that rests. The tools stay with whoever has come to them by keys. */
function isAtRest({ clientX, clientY }: PointerEvent): boolean {
  const focused = document.activeElement;
  const isLedByKeys = focused?.closest('article') != null && focused.matches(':focus-visible');
  // When rows slide under a still pointer, the enter event carries the same coordinates as the
  // last move, say 300, 200 both times. A real movement enters the row before its own
  // `pointermove` is stored, so the two differ. Before any movement `movedTo` is undefined and
  // this is false.
  return isLedByKeys && clientX === movedTo?.clientX && clientY === movedTo.clientY;
}

/** What the row tells its tools. */
export interface RowToolsHandle {
  enter(event: PointerEvent): void;
  leave(event: PointerEvent): void;
  focus(event: FocusEvent): void;
  blur(event: FocusEvent): void;
  openMenu(event: MouseEvent): void;
  openPicker(anchor: Element): void;
  close(): void;
}

interface RowToolsProps {
  ref: Ref<RowToolsHandle>;
  message: MessageItemProps;
  /** Whether the message can be acted on at present. */
  canAct: boolean;
  /** Made when the menu opens. */
  entriesOf(openPicker: (anchor: Element) => void): MenuEntry[];
  /**
   * The bar waits for this promise before it closes; the picker closes first and does not wait.
   */
  react(emoji: string, customEmoji?: string): Promise<unknown>;
}

/**
 * One value for both, so the menu and the picker cannot be open together. The picker keeps a
 * measured rectangle instead of an element, since the button or menu entry it was opened from may
 * be gone by then.
 */
type Open = { what: 'menu'; at: MenuAnchor } | { what: 'picker'; at: Rect };

/** What floats over a message while somebody is at it: the bar of quick actions, the menu and the emoji picker. */
export function RowTools({ ref, message, canAct, entriesOf, react }: RowToolsProps) {
  const { id, isThreadMessage } = message;
  const bar = useRef<HTMLDivElement>(null);
  const [isBarShown, setBarShown] = useState(false);
  const [open, setOpen] = useState<Open | null>(null);
  // Showing and hiding share this timer, so the latest wish wins: leaving a row after 60 ms drops
  // the pending show and leaves just the hide.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isActive = isBarShown || open !== null;

  const later = (wait: number, isShown: boolean) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => showBar(isShown), wait);
  };
  function showBar(isShown: boolean): void {
    clearTimeout(timer.current);
    // Told to the others before this bar shows. The row hears its own event too if it is already
    // active, and `putAway` ignores it by the id.
    if (isShown) fire(MESSAGE_HOVER_EVENT, id);
    setBarShown(isShown);
  }
  function close(): void {
    setOpen(null);
    showBar(false);
  }
  function openAt(next: Open): void {
    // Needed here as well, because a right click opens the menu without a bar and so never passes
    // through `showBar(true)`.
    fire(MESSAGE_HOVER_EVENT, id);
    setOpen(next);
  }
  const openPicker = (anchor: Element) => openAt({ what: 'picker', at: anchor.getBoundingClientRect() });

  // There is no dependency list on purpose of freshness: the handle is remade at each render, so
  // its methods see the current `canAct` and `open`.
  useImperativeHandle(ref, () => ({
    enter: (event) => canAct && !isAtRest(event) && later(SHOW_AFTER, true),
    leave(event) {
      // While a menu or picker is open, leaving the row hides nothing. React gives the leave event
      // the innermost node that was left as its target, which tells whether the pointer came from
      // the bar.
      if (!open && !isAtRest(event))
        later(bar.current?.contains(event.target as Node) ? HIDE_AFTER_BAR : HIDE_AFTER, false);
    },
    // A mouse press also focuses, but does not match `:focus-visible`, so this serves the
    // keyboard. The bar comes without delay, ready for the next Tab.
    focus: ({ target }) => canAct && target.matches(':focus-visible') && showBar(true),
    blur({ currentTarget, relatedTarget }) {
      // Focus that moves within the row keeps the bar. When it leaves the page `relatedTarget` is
      // null, `contains` gives false and the bar goes.
      if (!open && !currentTarget.contains(relatedTarget)) showBar(false);
    },
    openMenu(event) {
      if (!canAct) return;
      // Also cancels a show that is still pending, which would otherwise lay the bar over the
      // fresh menu up to 100 ms later.
      showBar(false);
      openAt({ what: 'menu', at: { pointer: { x: event.clientX, y: event.clientY } } });
    },
    openPicker,
    close,
  }));

  // What was opened stays while the pointer rests on others: what somebody looks for there would go on in their message.
  const putAway = useEffectEvent((other: Id) => {
    if (other !== id) showBar(false);
  });
  // Only a row with something showing listens, so a long list does not wake every row at each
  // hover. As an effect event, `putAway` reads the current id without being a dependency.
  useEffect(() => (isActive ? listen(MESSAGE_HOVER_EVENT, putAway) : undefined), [isActive]);
  useEffect(() => () => clearTimeout(timer.current), []);

  // Stands below the hooks because they have to run in the same order at each render.
  if (!canAct || !isActive) return null;
  return (
    <>
      {isBarShown && (
        <HoverBar
          ref={bar}
          message={message}
          onReact={(emoji) =>
            void react(emoji).then(() => {
              // The keyboard would be lost with the button that was pressed.
              if (!bar.current?.querySelector(':focus-visible')) close();
            })
          }
          onPicker={openPicker}
          onMenu={(anchor) =>
            open?.what === 'menu'
              ? setOpen(null)
              : openAt({ what: 'menu', at: { button: anchor.getBoundingClientRect() } })
          }
          isThread={isThreadMessage ?? false}
        />
      )}
      {open?.what === 'menu' && (
        <ActionsMenu
          at={open.at}
          entries={entriesOf(openPicker)}
          boundary={message.messageOptionsBoundaryRef?.current}
          inset={message.messageOptionsBoundaryInset}
          bar={bar}
          // An entry may have opened the picker in its place.
          onClose={() => setOpen((now) => (now?.what === 'menu' ? null : now))}
        />
      )}
      {open?.what === 'picker' && (
        <FloatingPicker
          anchor={open.at}
          bar={bar}
          onClose={close}
          onPick={(emoji, name) => {
            // The message has the reaction before the server does.
            close();
            // The name from the picker is handed on as the custom emoji.
            void react(emoji, name);
          }}
        />
      )}
    </>
  );
}

interface HoverBarProps {
  ref: Ref<HTMLDivElement>;
  message: MessageItemProps;
  isThread: boolean;
  onReact(emoji: string): void;
  onPicker(anchor: Element): void;
  onMenu(anchor: Element): void;
}

function HoverBar({ ref, message, isThread, onReact, onPicker, onMenu }: HoverBarProps) {
  const { onReplyInThread, onForward } = message;
  // Replies get smaller buttons, and their bar lies inside the row's top edge instead of rising
  // above it.
  const size = isThread ? 'size-6' : 'size-7';
  // A plain function and not a component: a component defined in here would be a new type at each
  // render, and React would remount the buttons and lose their focus. `detail` is 0 for a key
  // press, 1 for a click and 2 for the second press of a double click, which is dropped.
  const button = (label: string, icon: ReactNode, press: (anchor: Element) => void) => (
    <button
      type="button"
      aria-label={label}
      // The second press of a double click would close the menu again.
      onClick={({ detail, currentTarget }) => detail < 2 && press(currentTarget)}
      className={cn(
        'grid shrink-0 place-items-center rounded-md text-quiet transition-colors hover:bg-hover hover:text-ink',
        size,
      )}
    >
      {icon}
    </button>
  );
  // Actions without a callback leave no button, so a message the server does not have yet shows
  // just 'More actions'.
  return (
    <div
      ref={ref}
      className={cn(
        // Whoever selects the whole line below it copies nothing of it.
        'absolute z-sticky flex items-center gap-px rounded-lg bg-surface p-0.5 shadow-md select-none',
        message.hoverFullBleed ? 'right-8' : 'right-0',
        isThread ? 'top-0.5' : '-top-4',
      )}
    >
      {message.onReact &&
        QUICK_REACTIONS.map((emoji) => (
          <span key={emoji}>
            {button(`React with ${emoji}`, <EmojiImage emoji={emoji} size={16} />, () => onReact(emoji))}
          </span>
        ))}
      {message.onReact && button('Add reaction', <SmilePlus className="size-4" />, onPicker)}
      {!isThread &&
        onReplyInThread &&
        button('Reply in thread', <MessageSquareReply className="size-4" />, onReplyInThread)}
      {onForward && button('Forward', <Forward className="size-4" />, onForward)}
      <span className="mx-0.5 h-4 w-px bg-line" />
      {button('More actions', <Ellipsis className="size-4" />, onMenu)}
    </div>
  );
}

interface FloatingPickerProps {
  anchor: Rect;
  bar: { current: HTMLElement | null };
  onPick(emoji: string, name?: string): void;
  onClose(): void;
}

function FloatingPicker({ anchor, bar, onPick, onClose }: FloatingPickerProps) {
  const picker = useRef<HTMLDivElement>(null);
  // The bar counts as inside, so pressing one of its buttons is left to that button and does not
  // close the picker first.
  useOutsidePress([picker, bar], onClose);
  // Worked out while rendering, from the anchor and window alone. No measuring is needed because
  // the picker is told its height through `bodyHeight`.
  const { side, bodyHeight, top, left } = placeEmojiPicker(anchor, {
    width: window.innerWidth,
    height: window.innerHeight,
  });
  // Suspense without a fallback draws nothing while the picker loads, and keeps that wait from
  // blanking the row around it.
  return createPortal(
    <div ref={picker} className="fixed z-menu" style={{ top, left }}>
      <Suspense>
        <EmojiPicker onEmojiClick={onPick} onClose={onClose} placement={side} bodyHeight={bodyHeight} />
      </Suspense>
    </div>,
    document.body,
  );
}
