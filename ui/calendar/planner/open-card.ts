/** The one item that is open in the planner. What was written is not dropped without a question. */
import { createStore } from 'zustand/vanilla';
import { confirmDialog } from '../../core/controls';
import { toast } from '../../core/toast';
import type { CalendarEvent } from '../data/records';
import { isUnsaved, openedItem, type PlannerCard, type Refusal } from './card/card';
import { deletePlannerItem, savePlannerItem } from './card/save';

/** The item that is open, for whoever comes back to the planner. */
const VIEWED = 'planner.viewingMeetingId';
export const viewedItem = (): number => Number(sessionStorage.getItem(VIEWED)) || 0;

export interface OpenCard {
  /** Another one for each opening. */
  key: number;
  card: PlannerCard;
  /** As it was opened or saved last. */
  before: PlannerCard;
  working?: 'save' | 'delete';
}

export function createOpenCard() {
  const store = createStore<{ open: OpenCard | null }>(() => ({ open: null }));
  const { getState, setState } = store;
  let lastKey = 0;

  function ifStillOpen(key: number, change: (now: OpenCard) => OpenCard | null): void {
    const { open } = getState();
    if (open?.key === key) setState({ open: change(open) });
  }

  /** Answers at once unless something would be lost: then the employee decides. */
  function mayDrop(): true | Promise<boolean> {
    const { open } = getState();
    if (!open || !isUnsaved(open.card, open.before)) return true;
    return confirmDialog({
      title: open.card.item ? 'Discard your changes?' : `Discard this ${open.card.type}?`,
      text: 'What you have written is not saved yet.',
      action: 'Discard',
      danger: true,
    });
  }

  /** Shows another item, or none. */
  async function show(card: PlannerCard | null): Promise<void> {
    const answer = mayDrop();
    if (answer !== true && !(await answer)) return;
    if (card?.item) sessionStorage.setItem(VIEWED, String(card.item.id));
    else sessionStorage.removeItem(VIEWED);
    setState({ open: card && { key: ++lastKey, card, before: card } });
  }

  /** One task at a time, however quickly the buttons are pressed. */
  async function work(
    working: 'save' | 'delete',
    task: (card: PlannerCard) => Promise<boolean>,
  ): Promise<void> {
    const { open } = getState();
    if (!open || open.working) return;
    const { key, card } = open;
    setState({ open: { ...open, working } });
    const isDone = await task(card);
    const stays = working === 'save' && card.item;
    ifStillOpen(key, (now) => {
      if (!isDone) return { ...now, working: undefined };
      if (stays) return { ...now, working: undefined, before: card };
      sessionStorage.removeItem(VIEWED);
      return null;
    });
  }

  return {
    store,
    mayDrop,
    /** Begins a new item, or says why there cannot be one. */
    begin(next: PlannerCard | Refusal): void {
      if (Array.isArray(next)) toast.error(...next);
      else void show(next);
    },
    view(event: CalendarEvent, zone: string): void {
      if (event.id !== getState().open?.card.item?.id) void show(openedItem(event, zone));
    },
    close: () => void show(null),
    change(changes: Partial<PlannerCard>): void {
      const { open } = getState();
      if (open) setState({ open: { ...open, card: { ...open.card, ...changes } } });
    },
    async save(shiftZone: string): Promise<void> {
      if (getState().open?.card.title.trim()) await work('save', (card) => savePlannerItem(card, shiftZone));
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
      await work('delete', () => deletePlannerItem(item, title ?? ''));
    },

    /**
     * Shows the item as somebody else has changed it, or no more when they have deleted it, unless the employee is changing it
     * too. `isCovered` tells whether the events would hold one that begins then.
     */
    follow(events: readonly CalendarEvent[], zone: string, isCovered: (moment: number) => boolean): void {
      const { open } = getState();
      const item = open?.card.item;
      if (!item || isUnsaved(open.card, open.before)) return;
      const event = events.find(({ id }) => id === item.id);
      const card = event && openedItem(event, zone);
      if (card && isUnsaved(card, open.card)) setState({ open: { ...open, card, before: card } });
      else if (!card && isCovered(item.start)) setState({ open: null });
    },
  };
}

export type OpenCardActions = ReturnType<typeof createOpenCard>;
