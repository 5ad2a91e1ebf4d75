/**
 * The one item that is open in the planner. What was written is not dropped without a question, and waits for anyone who goes
 * to another screen.
 */
import { createStore } from 'zustand/vanilla';
import { confirmDialog } from '../../core/controls';
import { forgetOnWorkspaceChange } from '../../core/data/workspace';
import { isDuplicateToast } from '../../core/request';
import { keepWriting } from '../../core/session/kept';
import { toast } from '../../core/toast';
import { orWriteOn } from '../../core/window/leaving';
import { typeOn } from '../../core/window/typed-ahead';
import { invalidateCalendar } from '../data/events';
import type { CalendarEvent } from '../data/records';
import {
  changesSince,
  isUnsaved,
  openedItem,
  type PlannerCard,
  type Refusal,
  replacedTexts,
  withBlanksOf,
} from './card/card';
import { deletePlannerItem, itemNow, savePlannerItem, tellUnsaved } from './card/save';

/** The item that is open, for anyone who comes back to the planner. */
const VIEWED = 'planner.viewingMeetingId';
export const viewedItem = (): number => Number(sessionStorage.getItem(VIEWED)) || 0;
forgetOnWorkspaceChange(() => sessionStorage.removeItem(VIEWED));

export interface OpenCard {
  /** Another one for each opening. */
  key: number;
  card: PlannerCard;
  /** As it was opened or saved last. */
  before: PlannerCard;
  working?: 'save' | 'delete';
  /** As it was sent last. Should the page end before the answer, the server may have it. */
  sent?: PlannerCard;
}

/** The item as it has become, with what the employee has changed on it. */
function renewed({ card, before, ...open }: OpenCard, now: PlannerCard): OpenCard {
  const there = withBlanksOf(before, now);
  return { ...open, card: { ...there, ...changesSince(before, card) }, before: there };
}

const isChanged = ({ card, before }: OpenCard): boolean => Object.keys(changesSince(before, card)).length > 0;

let lastKey = 0;

export function createOpenCard() {
  const kept = keepWriting<Pick<OpenCard, 'card' | 'before' | 'sent'>>('planner');
  /** What was being written when the page or the session ended. */
  const left = kept.read();
  const store = createStore<{ open: OpenCard | null }>(() => ({
    open: left ? { ...left, key: ++lastKey } : null,
  }));
  const { getState, setState } = store;
  /** Ends with the task that is under way. */
  let working: Promise<void> = Promise.resolve();

  store.subscribe(({ open }, { open: former }) => {
    if (open && isUnsaved(open.card, open.before))
      kept.write({ card: open.card, before: open.before, sent: open.sent });
    else kept.forget();
    const id = open?.card.item?.id;
    if (open?.key === former?.key && id === former?.card.item?.id) return;
    if (id) sessionStorage.setItem(VIEWED, String(id));
    else sessionStorage.removeItem(VIEWED);
  });

  /** Answers at once unless something would be lost: then the employee decides, or it is saved first. */
  function mayDrop(): true | Promise<boolean> {
    const { open } = getState();
    if (!open || !isUnsaved(open.card, open.before)) return true;
    if (open.working === 'save') return working.then(mayDrop);
    const asking = confirmDialog({
      title: open.card.item ? 'Discard your changes?' : `Discard this ${open.card.type}?`,
      text: 'What you have written is not saved yet.',
      action: 'Discard',
      danger: true,
    });
    return asking.then((isDropped) => {
      if (isDropped) kept.forget();
      return isDropped;
    });
  }

  /** Shows another item, or none, unless the employee would rather keep what is open. */
  async function show(card: PlannerCard | null): Promise<boolean> {
    // Whoever has pressed the next item while this one is being saved writes there already.
    const give = card && getState().open?.working === 'save' ? typeOn() : undefined;
    const answer = mayDrop();
    if (answer !== true && !(await orWriteOn(answer))) return false;
    setState({ open: card && { key: ++lastKey, card, before: card } });
    void give?.();
    return true;
  }

  /** One task at a time, however quickly the buttons are pressed. It tells what becomes of the card. */
  function work(
    kind: 'save' | 'delete',
    task: (open: OpenCard) => Promise<(now: OpenCard) => OpenCard | null>,
  ): Promise<void> {
    const { open } = getState();
    if (!open || open.working) return working;
    setState({ open: { ...open, working: kind, sent: open.card } });
    working = task(open).then((become) => {
      const now = getState().open;
      if (now?.key === open.key) setState({ open: become({ ...now, working: undefined }) });
    });
    return working;
  }

  /**
   * A stored item stays open, and a new one where the employee has written on while it was saved. Nobody tells of what the
   * employee has changed on another device: it is asked for, and not replaced unseen.
   */
  async function saveCard(open: OpenCard, shiftZone: string) {
    let there: PlannerCard | undefined;
    try {
      there = await itemNow(open.card);
    } catch (failure) {
      tellUnsaved(failure, open.card);
      return (now: OpenCard) => now;
    }
    const replaced = there ? replacedTexts(open.before, open.card, there) : [];
    if (there && replaced.length > 0) {
      toast.error('Changed elsewhere meanwhile', `Save again to replace “${replaced.join('”, “')}”.`);
      return (now: OpenCard) => renewed(now, there);
    }
    const { card } = there ? renewed(open, there) : open;
    const saved = await savePlannerItem(card, shiftZone, open.key, open.sent);
    return (now: OpenCard): OpenCard | null => {
      if (!saved) return now;
      const since = { ...now, before: open.card };
      if (card.item) return renewed(since, card);
      if (!isChanged(since)) return null;
      return saved.event ? renewed(since, openedItem(saved.event, card.zone)) : now;
    };
  }

  return {
    store,
    letGo: kept.letGo,
    /** Begins a new item, or says why there cannot be one. */
    begin(next: PlannerCard | Refusal): void {
      if (!Array.isArray(next)) void show(next);
      // A double click is refused once.
      else if (!isDuplicateToast(next.join())) toast.error(...next);
    },
    /** Ends with whether the event is open then. */
    async view(event: CalendarEvent, zone: string): Promise<boolean> {
      if (event.id === getState().open?.card.item?.id) return true;
      const isOpen = await show(openedItem(event, zone));
      // Nobody tells of what the employee has written on another device: they would write on in the text before that.
      if (isOpen) invalidateCalendar();
      return isOpen;
    },
    close: () => void show(null),
    change(changes: Partial<PlannerCard>): void {
      const { open } = getState();
      if (open) setState({ open: { ...open, card: { ...open.card, ...changes } } });
    },
    async save(shiftZone: string): Promise<void> {
      if (getState().open?.card.title.trim()) await work('save', (open) => saveCard(open, shiftZone));
    },
    async remove(): Promise<void> {
      const { item, type, title } = getState().open?.card ?? {};
      if (!item) return;
      const question = {
        title: `Delete “${title}”?`,
        text: 'It goes from the calendars of all who take part.',
      };
      if (item.id > 0 && !(await confirmDialog({ ...question, action: `Delete ${type}`, danger: true })))
        return;
      await work('delete', async () => {
        const isGone = await deletePlannerItem(item, title ?? '');
        return (now) => (isGone ? null : now);
      });
    },

    /**
     * Shows the item as somebody else has changed it, or no more when they have deleted it, but for what the employee has
     * written. `isCovered` tells whether the events would hold one that begins then.
     */
    follow(events: readonly CalendarEvent[], zone: string, isCovered: (moment: number) => boolean): void {
      const { open } = getState();
      const item = open?.card.item;
      // What is being saved is compared with its answer.
      if (!item || open.working === 'save') return;
      const event = events.find(({ id }) => id === item.id);
      const there = event && openedItem(event, zone);
      // Where both have written in one text, the employee hears of it with "Save".
      if (there && replacedTexts(open.before, open.card, there).length > 0) return;
      if (there) setState({ open: renewed(open, there) });
      else if (!isUnsaved(open.card, open.before) && isCovered(item.start)) setState({ open: null });
    },
  };
}

export type OpenCardActions = ReturnType<typeof createOpenCard>;
