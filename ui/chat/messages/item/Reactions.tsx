/*
 * Shows the reactions to a message as chips with counts, and on hover a list of who reacted.
 * Reactions are first merged to one chip per emoji. Chips and list share one hide timer: leaving
 * either starts it and entering either stops it, so the pointer can travel between them. The list
 * is placed after it has been measured, against the chip and the scrolling box around it.
 */
import { SmilePlus } from 'lucide-react';
import { type PointerEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { cn } from '../../../core/controls';
import { EmojiImage } from '../../../core/emoji/emoji-images';
import { AvatarWithFallback } from '../../../core/images';
import type { MessageReaction } from '../../data/records';
import { placeReactionList } from './placement';

/**
 * Milliseconds the list outlives the pointer, enough to get from the chip into the list or on to
 * the next chip.
 */
const HIDE_AFTER = 120;

interface ReactionsProps {
  reactions: readonly MessageReaction[];
  isMine(reaction: MessageReaction): boolean;
  /**
   * Marks the chips as `aria-disabled` but does not block `onToggle` here; ignoring a press
   * meanwhile is up to the function passed in.
   */
  isBusy: boolean;
  /** Nobody here may react. */
  isFixed: boolean;
  onToggle(emoji: string, customEmoji?: string | null): void;
  onAdd(button: Element): void;
}

/** One chip for each emoji, also where the server tells of one twice. */
function chipsOf(reactions: readonly MessageReaction[]): MessageReaction[] {
  // A Map keeps the order of first insertion, so merging does not move a chip. Entries 👍 2, 😂 1, 👍
  // 1 become 👍 3, 😂 1. Each merge makes a new object, which leaves the reactions from the props
  // unchanged.
  const chips = new Map<string, MessageReaction>();
  for (const reaction of reactions) {
    const same = chips.get(reaction.emoji);
    // A count of 0 or a missing one is taken as one, since the entry itself stands for a reaction.
    const count = reaction.count || 1;
    chips.set(
      reaction.emoji,
      same
        ? {
            ...same,
            count: same.count + count,
            users: [...same.users, ...reaction.users],
            custom_emoji: same.custom_emoji ?? reaction.custom_emoji,
            reacted_by_me: same.reacted_by_me || reaction.reacted_by_me,
          }
        : { ...reaction, count },
    );
  }
  return [...chips.values()];
}

/** A chip goes with its last reaction. The keyboard then stays at the message. */
const leaveFocus = (chip: HTMLElement | null) => () => {
  // React runs this returned cleanup just before the button is removed, while it still has the
  // focus. `leaveFocus` must stay a module-level function: an inline one would be new at each
  // render, and React would run the cleanup and pull the focus off a chip that remains.
  if (chip && chip === document.activeElement) chip.closest('article')?.focus();
};

/** The reactions to a message. */
export function Reactions({ reactions, isMine, isBusy, isFixed, onToggle, onAdd }: ReactionsProps) {
  // Holds the emoji and not the reaction, so that the list is looked up anew at each render and
  // follows changes in who has reacted.
  const [shown, setShown] = useState<{ emoji: string; chip: Element } | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const hideLater = () => {
    clearTimeout(timer.current);
    // The third argument is passed on by the timer, so this calls `setShown(null)` after the wait.
    timer.current = setTimeout(setShown, HIDE_AFTER, null);
  };
  const keep = () => clearTimeout(timer.current);
  useEffect(() => () => clearTimeout(timer.current), []);

  const chips = chipsOf(reactions);
  // Undefined once the last reaction with this emoji is gone. The list then vanishes at once, even
  // though `shown` still holds the old emoji and a detached button.
  const listed = chips.find(({ emoji }) => emoji === shown?.emoji);
  return (
    <div className="mt-1.5 flex flex-wrap items-center gap-1 select-none">
      {chips.map((reaction) => {
        const { emoji, custom_emoji, count } = reaction;
        const isOwn = isMine(reaction);
        return (
          <button
            key={emoji}
            ref={leaveFocus}
            type="button"
            aria-pressed={isOwn}
            // Disabled it would lose the focus. A press meanwhile does nothing.
            aria-disabled={isBusy || undefined}
            disabled={isFixed}
            onClick={() => onToggle(emoji, custom_emoji)}
            onPointerEnter={({ currentTarget }) => {
              // Going from one chip to the next has just started the timer by leaving the first.
              // Without stopping it here, the new list would close again after 120 ms.
              keep();
              setShown({ emoji, chip: currentTarget });
            }}
            onPointerLeave={hideLater}
            className={cn(
              'inline-flex h-6 items-center gap-1.5 rounded-full border px-2 text-xs transition-colors',
              isOwn
                ? 'border-brand-line bg-brand-tint font-medium text-brand'
                : 'border-line bg-surface text-quiet hover:border-edge',
            )}
          >
            <EmojiImage emoji={emoji} size={16} customEmoji={custom_emoji} inferCustomFromGlyph={false} />
            {count > 1 && <span>{count}</span>}
          </button>
        );
      })}
      {!isFixed && (
        <button
          type="button"
          aria-label="Add reaction"
          title="Add reaction"
          onClick={({ currentTarget }) => onAdd(currentTarget)}
          className="grid size-6 place-items-center rounded-full border border-line text-faint opacity-0 transition-opacity group-hover:opacity-100 hover:text-ink focus-visible:opacity-100"
        >
          <SmilePlus className="size-3.5" />
        </button>
      )}
      {shown && listed && (
        <ReactionList reaction={listed} chip={shown.chip} onPointerEnter={keep} onPointerLeave={hideLater} />
      )}
    </div>
  );
}

/** The list that the chip stands in, or the window. */
function scrollingAround(element: Element): Pick<DOMRect, 'top' | 'bottom'> {
  // Starts at the parent and takes the nearest box that both may scroll and has more content than
  // fits. A box with `overflow-y: auto` whose content fits is passed over; with none left, the
  // window's height bounds the list.
  for (let box = element.parentElement; box; box = box.parentElement)
    if (box.scrollHeight > box.clientHeight && /auto|scroll/.test(getComputedStyle(box).overflowY))
      return box.getBoundingClientRect();
  return { top: 0, bottom: window.innerHeight };
}

interface ReactionListProps {
  reaction: MessageReaction;
  chip: Element;
  onPointerEnter(event: PointerEvent): void;
  onPointerLeave(event: PointerEvent): void;
}

/** Who has reacted so. */
function ReactionList({ reaction: { emoji, custom_emoji, users }, chip, ...pointer }: ReactionListProps) {
  const card = useRef<HTMLDivElement>(null);
  const [place, setPlace] = useState<ReturnType<typeof placeReactionList>>();
  // A layout effect runs before the browser paints, so the card is never seen unplaced. Until then
  // it is hidden by `visibility`, which keeps its size; with `display: none` both offsets would
  // read 0. It runs again when the pointer goes to another chip, because the same card is reused.
  useLayoutEffect(() => {
    if (!card.current) return;
    const { offsetWidth: width, offsetHeight: height } = card.current;
    const view = { width: window.innerWidth, height: window.innerHeight };
    setPlace(placeReactionList(chip.getBoundingClientRect(), { width, height }, view, scrollingAround(chip)));
  }, [chip]);
  // Under `document.body` the card escapes the row's opacity and stacking order. The spread puts
  // the shared timer's handlers on it, which keeps the list open while the pointer is inside.
  return createPortal(
    <div
      ref={card}
      role="tooltip"
      {...pointer}
      // The space to the chip is part of the card, so that the pointer can cross it.
      className="fixed z-menu py-1.5"
      style={{ ...place, visibility: place ? undefined : 'hidden' }}
    >
      <ul className="max-h-80 max-w-80 min-w-44.5 scroll-bare rounded-lg bg-surface p-1 shadow-md">
        {users.map(({ id, name, avatar }) => (
          <li key={id ?? name} className="flex h-7 items-center gap-2 px-2 text-sm">
            <AvatarWithFallback src={avatar} name={name} size={20} radius={10} />
            <span className="min-w-0 flex-1 truncate" title={name}>
              {name}
            </span>
            <EmojiImage emoji={emoji} size={16} customEmoji={custom_emoji} inferCustomFromGlyph={false} />
          </li>
        ))}
      </ul>
    </div>,
    document.body,
  );
}
