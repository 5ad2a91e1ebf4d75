import { Phone, PhoneOff, Users } from 'lucide-react';
import { type ComponentProps, type CSSProperties, useEffect, useEffectEvent } from 'react';
import { useLocation } from 'react-router';
import { cn } from '../../core/controls';
import { AvatarWithFallback } from '../../core/images';
import { TYPING_MS } from '../../core/window/after-typing';
import { isTypingIn } from '../../core/window/layers';

/** Rings that spread behind a round picture, up to so many times its size. */
export function Ripples({ to, className = 'bg-brand/50' }: { to: number; className?: string }) {
  return ['0s', '-0.8s', '-1.6s'].map((animationDelay) => (
    <span
      key={animationDelay}
      aria-hidden
      className={cn('absolute inset-0 animate-ring rounded-full', className)}
      style={{ animationDelay, animationTimingFunction: 'linear', '--ring-to': to } as CSSProperties}
    />
  ));
}

/** At the bottom of some screens people write or search: there a call stays above the field, however long a message gets. */
function useHasField(): boolean {
  const { pathname, search } = useLocation();
  return ['/chat', '/gpt', '/planner'].includes(pathname) || new URLSearchParams(search).has('taskId');
}

interface CallBesideProps extends ComponentProps<'div'> {
  role: 'status' | 'dialog';
}

/**
 * A call beside the employee's work. An open dialog neither locks it nor is closed by it: muting cannot wait. Nor does it end
 * the sentence that somebody is writing down.
 */
export const CallBeside = ({ className, ...rest }: CallBesideProps) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: it only leaves the focus where it is
  <div
    onPointerDown={(event) => event.stopPropagation()}
    onMouseDown={(event) => event.preventDefault()}
    className={cn(
      'pointer-events-auto fixed right-8 z-menu bg-surface',
      useHasField()
        ? 'bottom-41 supports-[anchor-name:--message]:bottom-[calc(anchor(--message_top,--spacing(39))+--spacing(2))]'
        : 'bottom-6',
      className,
    )}
    {...rest}
  />
);

interface CallPictureProps {
  name: string;
  image?: string | null;
  /** Several people, without a picture of their own. */
  isGroup?: boolean;
  size: number;
  className?: string;
}

export function CallPicture({ name, image, isGroup, size, className }: CallPictureProps) {
  return (
    <span className={cn('relative flex rounded-full', className)}>
      {isGroup && !image ? (
        <span
          className="grid place-items-center rounded-full bg-slate text-slate-ink"
          style={{ width: size, height: size }}
        >
          <Users style={{ width: size * 0.4, height: size * 0.4 }} />
        </span>
      ) : (
        <AvatarWithFallback src={image} name={name} size={size} radius={size / 2} />
      )}
    </span>
  );
}

function AnswerButton({ label, className, children, ...rest }: ComponentProps<'button'> & { label: string }) {
  return (
    <button
      type="button"
      aria-label={`${label} call`}
      className="group flex w-20 flex-col items-center gap-2 rounded-xl text-sm text-quiet select-none disabled:text-mute"
      {...rest}
    >
      <span
        className={cn(
          'grid size-14 place-items-center rounded-full text-white transition-colors group-disabled:bg-track group-disabled:text-mute',
          className,
        )}
      >
        {children}
      </span>
      {label}
    </button>
  );
}

interface AnswerButtonsProps {
  onAccept(): void;
  onDecline(): void;
  disabled?: boolean;
  className?: string;
}

export function AnswerButtons({ onAccept, onDecline, disabled, className }: AnswerButtonsProps) {
  return (
    <div className={cn('flex gap-12', className)}>
      <AnswerButton
        label="Decline"
        disabled={disabled}
        onClick={onDecline}
        className="bg-danger-ink group-hover:bg-danger-pressed"
      >
        <PhoneOff className="size-6" />
      </AnswerButton>
      <AnswerButton
        label="Accept"
        disabled={disabled}
        onClick={onAccept}
        className="bg-brand group-hover:bg-brand-pressed"
      >
        <Phone className="size-6" />
      </AnswerButton>
    </div>
  );
}

/** Enter accepts the call that rings, and Escape declines it. */
export function useAnswerKeys({ onAccept, onDecline }: Pick<AnswerButtonsProps, 'onAccept' | 'onDecline'>) {
  const answer = useEffectEvent((event: KeyboardEvent) => {
    // A key that is held down was meant for the window that had the focus before, and one in a text ends what is written there.
    if (event.repeat || isTypingIn(event.target)) return;
    if (event.key === 'Escape') onDecline();
    // Enter on a button presses that button.
    if (event.key === 'Enter' && !(event.target instanceof HTMLButtonElement)) onAccept();
  });
  useEffect(() => {
    let typedAt = Date.now();
    const listener = (event: KeyboardEvent) => {
      if (event.key !== 'Enter' && event.key !== 'Escape') typedAt = Date.now();
      else if (Date.now() - typedAt >= TYPING_MS) answer(event);
    };
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);
}
