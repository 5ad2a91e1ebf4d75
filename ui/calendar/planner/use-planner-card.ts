import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { confirmDialog } from '../../core/controls';
import { askBeforeLeaving } from '../../core/leaving';
import { toast } from '../../core/toast';
import type { CalendarEvent } from '../data/records';
import { isUnsaved, openedItem, type PlannerCard, type Refusal } from './card/card';
import { deletePlannerItem, savePlannerItem } from './card/save';

/** The item that is open, for whoever comes back to the planner. */
const VIEWED = 'planner.viewingMeetingId';
export const viewedItem = (): number => Number(sessionStorage.getItem(VIEWED)) || 0;

interface OpenCard {
  /** Another one for each opening. */
  key: number;
  card: PlannerCard;
  /** As it was opened or saved last. */
  before: PlannerCard;
  working?: 'save' | 'delete';
}

interface PlannerCardOptions {
  events: readonly CalendarEvent[];
  /** Whether these would hold an event that begins then. */
  isCovered(moment: number): boolean;
  zone: string;
  shiftZone: string;
}

/** The one item that is open in the planner. What was written is not dropped without a question. */
export function usePlannerCard({ events, isCovered, zone, shiftZone }: PlannerCardOptions) {
  const [open, setOpen] = useState<OpenCard | null>(null);
  const lastKey = useRef(0);
  const isWorking = useRef(false);

  const ifStillOpen = (key: number, change: (now: OpenCard) => OpenCard | null) =>
    setOpen((now) => (now?.key === key ? change(now) : now));

  function mayDrop(): true | Promise<boolean> {
    if (!open || !isUnsaved(open.card, open.before)) return true;
    const name = open.card.type;
    return confirmDialog({
      title: open.card.item ? 'Discard your changes?' : `Discard this ${name}?`,
      text: 'What you have written is not saved yet.',
      action: 'Discard',
      danger: true,
    });
  }
  const mayLeave = useEffectEvent(mayDrop);
  useEffect(() => askBeforeLeaving(() => mayLeave()), []);

  /** Shows another item, or none. */
  async function show(card: PlannerCard | null): Promise<void> {
    const answer = mayDrop();
    if (answer !== true && !(await answer)) return;
    if (card?.item) sessionStorage.setItem(VIEWED, String(card.item.id));
    else sessionStorage.removeItem(VIEWED);
    setOpen(card && { key: ++lastKey.current, card, before: card });
  }

  /** An item that somebody else has changed or deleted is shown as it is now, unless the employee is changing it too. */
  const follow = useEffectEvent(() => {
    const item = open?.card.item;
    if (!item || isUnsaved(open.card, open.before)) return;
    const event = events.find(({ id }) => id === item.id);
    const card = event && openedItem(event, zone);
    if (card && isUnsaved(card, open.card)) setOpen({ ...open, card, before: card });
    else if (!card && isCovered(item.start)) setOpen(null);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: they are what may have changed it
  useEffect(() => follow(), [events, zone]);

  /** One at a time, however quickly the buttons are pressed. */
  async function work(
    working: 'save' | 'delete',
    task: (card: PlannerCard) => Promise<boolean>,
  ): Promise<void> {
    if (!open || isWorking.current) return;
    const { key, card } = open;
    isWorking.current = true;
    ifStillOpen(key, (now) => ({ ...now, working }));
    const isDone = await task(card);
    isWorking.current = false;
    const stays = working === 'save' && card.item;
    if (isDone && !stays) sessionStorage.removeItem(VIEWED);
    ifStillOpen(key, (now) => {
      if (!isDone) return { ...now, working: undefined };
      return stays ? { ...now, working: undefined, before: card } : null;
    });
  }

  return {
    open,
    /** Opens a new item, or says why there cannot be one. */
    begin: (next: PlannerCard | Refusal) => (Array.isArray(next) ? toast.error(...next) : void show(next)),
    view(id: number): boolean {
      const event = events.find((one) => one.id === id);
      if (event && id !== open?.card.item?.id) void show(openedItem(event, zone));
      return event !== undefined;
    },
    close: () => void show(null),
    change: (changes: Partial<PlannerCard>) =>
      setOpen((now) => now && { ...now, card: { ...now.card, ...changes } }),
    save: () =>
      open?.card.title.trim() ? work('save', (card) => savePlannerItem(card, shiftZone)) : undefined,
    async remove(): Promise<void> {
      const { item, type, title } = open?.card ?? {};
      if (!item || isWorking.current) return;
      const question = {
        title: `Delete “${title}”?`,
        text: 'It goes from the calendars of all who take part.',
      };
      if (item.id > 0 && !(await confirmDialog({ ...question, action: `Delete ${type}`, danger: true })))
        return;
      await work('delete', () => deletePlannerItem(item, title ?? ''));
    },
  };
}
