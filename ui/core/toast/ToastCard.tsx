/*
 * Draws one notification card: a glyph chosen by type, a title, an optional description and link,
 * and a close button. Inside a toast the card takes two things from the context: the function that
 * closes the toast, and an extra control to show beside the text. Without that context it still
 * works, announces itself as a status, and its close button only calls the caller's own handler.
 * When the whole card is clickable, the title's button spreads an invisible layer over it, and the
 * other buttons are positioned so that they lie above that layer.
 */
import {
  AtSign,
  Bell,
  CheckCheck,
  createLucideIcon,
  type LucideIcon,
  MessageSquare,
  Smile,
  TriangleAlert,
  X,
} from 'lucide-react';
import { createContext, type ReactNode, useContext } from 'react';
import { cn } from '../controls/cn';

export type ToastType =
  'error' | 'success' | 'warning' | 'info' | 'message' | 'mention' | 'reaction' | 'notice';

/**
 * The dot is a stroke of almost no length, which the round line ends of lucide icons turn into a
 * visible point.
 */
const ExclamationMark = createLucideIcon('exclamation-mark', [
  ['path', { d: 'M12 4v10', key: 'stroke' }],
  ['path', { d: 'M12 19h.01', key: 'dot' }],
]);

const InfoOctagon = createLucideIcon('info-octagon', [
  ['path', { d: 'M12 16v-4', key: 'stroke' }],
  ['path', { d: 'M12 8h.01', key: 'dot' }],
  [
    'path',
    {
      d: 'M15.3 2a2 2 0 0 1 1.4.6l4.7 4.7a2 2 0 0 1 .6 1.4v6.6a2 2 0 0 1-.6 1.4l-4.7 4.7a2 2 0 0 1-1.4.6H8.7a2 2 0 0 1-1.4-.6l-4.7-4.7a2 2 0 0 1-.6-1.4V8.7a2 2 0 0 1 .6-1.4l4.7-4.7A2 2 0 0 1 8.7 2z',
      key: 'octagon',
    },
  ],
]);

/**
 * The Record type makes the compiler demand an icon for each member of ToastType, so a new type
 * cannot be added without one.
 */
export const TOAST_ICONS: Record<ToastType, LucideIcon> = {
  error: TriangleAlert,
  success: CheckCheck,
  warning: ExclamationMark,
  info: InfoOctagon,
  message: MessageSquare,
  mention: AtSign,
  reaction: Smile,
  notice: Bell,
};

/** What the toast around a card gives it; absent where a card is placed directly on the screen. */
export const ToastContext = createContext<{ close(): void; action?: ReactNode } | null>(null);

interface ToastCardProps {
  type: ToastType;
  /** Lies over the type's glyph, which shows until it is there. */
  picture?: ReactNode;
  title: string;
  /**
   * When given, the title shrinks to one line in the collapsed stack, so that both together fill
   * two. The full text of both stays in the tooltip.
   */
  description?: string;
  /** Makes the whole card act; its own controls stay apart. */
  onClick?(): void;
  /**
   * Called only from the card's close button: a toast that expires or is swiped away closes
   * through the context and does not come by here.
   */
  onClose?(): void;
  /** A link under the text, shown when both its label and its deed are given. */
  actionLabel?: string;
  onAction?(): void;
}

export function ToastCard({
  type,
  picture,
  title,
  description,
  onClick,
  onClose,
  actionLabel,
  onAction,
}: ToastCardProps) {
  // Null when no toast surrounds the card, hence the optional chaining below.
  const toast = useContext(ToastContext);
  // The table is complete for the compiler, but a type from untyped data may still miss it. The
  // undefined case then leaves the glyph out, where React would throw on rendering an undefined
  // component.
  const Icon: LucideIcon | undefined = TOAST_ICONS[type];
  return (
    <div
      // The stack announces its cards itself.
      role={toast ? undefined : 'status'}
      className="relative flex min-h-10 w-full items-start gap-2 rounded-lg bg-surface py-2.5 pr-2 pl-2.5 text-ink shadow-md"
    >
      <span className="relative grid h-4.5 w-6 shrink-0 place-items-center text-quiet">
        {Icon && <Icon className="size-4.5" />}
        {picture}
      </span>
      <div className="min-w-0 flex-1 wrap-anywhere" title={[title, description].filter(Boolean).join('\n')}>
        <p
          className={cn(
            'line-clamp-2 text-xs leading-4.5 font-medium',
            // In the stack a card is two lines high, until somebody points at it.
            description && 'in-data-collapsed:line-clamp-1',
          )}
        >
          {onClick ? (
            <button
              type="button"
              className="text-left after:absolute after:inset-0 after:rounded-lg"
              onClick={onClick}
            >
              {title}
            </button>
          ) : (
            title
          )}
        </p>
        <div className="in-data-collapsed:flex in-data-collapsed:gap-2">
          {description && (
            <p
              dir="auto"
              className="line-clamp-3 text-left text-2xs text-quiet in-data-collapsed:line-clamp-1"
            >
              {description}
            </p>
          )}
          {actionLabel && onAction && (
            <button
              type="button"
              className="relative shrink-0 text-2xs font-medium text-info-ink underline"
              onClick={(event) => {
                // The card may sit inside a clickable element, whose own handler must not run for
                // this press.
                event.stopPropagation();
                onAction();
              }}
            >
              {actionLabel}
            </button>
          )}
        </div>
      </div>
      {toast?.action}
      <button
        type="button"
        className="relative grid size-5 shrink-0 place-items-center rounded-sm text-faint transition-colors hover:text-ink"
        aria-label="Close notification"
        onClick={(event) => {
          event.stopPropagation();
          // The toast is dismissed first and the caller told after, so a handler that throws
          // cannot keep the toast open.
          toast?.close();
          onClose?.();
        }}
      >
        <X className="size-3.5" />
      </button>
    </div>
  );
}
