import { Phone, PhoneOff, Users } from 'lucide-react';
import { type ComponentProps, useEffect, useEffectEvent, useState } from 'react';
import type { RingAction } from '../../bridge';
import { cn } from '../core/controls';
import { desktop } from '../core/desktop';
import { AvatarWithFallback } from '../core/images';
import { currentRoute } from '../core/navigation';

const AVATAR_SIZE = 112;

function readCall(search: string) {
  const query = new URLSearchParams(search);
  return {
    callId: Number(query.get('callId')) || 0,
    name: query.get('callerName') || 'Unknown',
    picture: query.get('callerImage'),
    isGroup: query.get('isGroup') === '1',
  };
}

/** Hands the employee's choice to the main window, once, unless that fails. */
function useAnswer(callId: number) {
  const [isAnswered, setAnswered] = useState(false);
  async function answer(action: RingAction): Promise<void> {
    if (isAnswered) return;
    setAnswered(true);
    try {
      const sent = await desktop()?.app.ringAction(action, callId);
      if (!sent?.success) throw new Error(sent?.error);
    } catch (error) {
      console.error('[CALL] ring action failed:', error);
      setAnswered(false);
    }
  }
  const pressed = useEffectEvent((event: KeyboardEvent) => {
    // A key that is held down was meant for the window that had the focus before.
    if (event.repeat) return;
    if (event.key === 'Escape') void answer('decline');
    // Enter on a button presses that button.
    if (event.key === 'Enter' && !(event.target instanceof HTMLButtonElement)) void answer('accept');
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => pressed(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);
  return { isAnswered, answer };
}

interface AnswerButtonProps extends ComponentProps<'button'> {
  label: string;
}

function AnswerButton({ label, className, children, ...rest }: AnswerButtonProps) {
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

function Ripples() {
  return ['0s', '-0.8s', '-1.6s'].map((animationDelay) => (
    <span
      key={animationDelay}
      className="absolute inset-0 animate-ring rounded-full bg-brand/50"
      style={{ animationDelay, animationTimingFunction: 'linear' }}
    />
  ));
}

/** All of the small window in which an incoming call rings. It has no frame: its ground moves it. */
export function CallRingWindowPage() {
  const { callId, name, picture, isGroup } = readCall(currentRoute().search);
  const { isAnswered, answer } = useAnswer(callId);
  return (
    <main className="flex h-dvh flex-col items-center overflow-hidden border border-line bg-surface px-8 pt-20 pb-10 text-center [app-region:drag]">
      <div className="relative shrink-0" style={{ width: AVATAR_SIZE, height: AVATAR_SIZE }}>
        <Ripples />
        <div className="relative size-full animate-breathe">
          {isGroup && !picture ? (
            <span className="grid size-full place-items-center rounded-full bg-slate text-slate-ink">
              <Users className="size-11" />
            </span>
          ) : (
            <AvatarWithFallback src={picture} name={name} size={AVATAR_SIZE} radius={AVATAR_SIZE / 2} />
          )}
        </div>
      </div>
      <h1 className="relative mt-13 line-clamp-3 px-1 text-xl font-semibold wrap-anywhere">{name}</h1>
      <p className="relative mt-1 text-base text-quiet">
        {isGroup ? 'Incoming group call' : 'Incoming audio call'}
      </p>
      <div className="mt-auto flex gap-12 [app-region:no-drag]">
        <AnswerButton
          label="Decline"
          disabled={isAnswered}
          onClick={() => answer('decline')}
          className="bg-danger-ink group-hover:bg-danger-pressed"
        >
          <PhoneOff className="size-6" />
        </AnswerButton>
        <AnswerButton
          label="Accept"
          disabled={isAnswered}
          onClick={() => answer('accept')}
          className="bg-brand group-hover:bg-brand-pressed"
        >
          <Phone className="size-6" />
        </AnswerButton>
      </div>
    </main>
  );
}
