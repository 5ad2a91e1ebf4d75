/*
 * Shows the open planner card in place of the children, and leaves it drawn briefly after the
 * store has dropped it so that it can be seen closing. The store's open entry goes through
 * useLeaving. What comes back chooses between card and children, while the store's own value
 * decides whether the card counts as closing.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { useAuthContext } from '../../core/session';
import { isKnownZone } from '../../core/time';
import { Card } from './card/Card';
import { mayChange } from './card/card';
import type { OpenCardActions } from './open-card';

const CLOSING_MS = 200;

/** Keeps what is gone for as long as it takes to leave. */
function useLeaving<T>(value: T | null): T | null {
  // A value that comes back within the 200 ms cancels the timer through the effect's cleanup, so
  // an old closing cannot clear a newly opened card.
  const [last, setLast] = useState(value);
  useEffect(() => {
    if (value) return setLast(value);
    const timer = setTimeout(() => setLast(null), CLOSING_MS);
    return () => clearTimeout(timer);
  }, [value]);
  // The current value wins, so a new card is drawn in the same render, before the effect has
  // stored it.
  return value ?? last;
}

interface CardPlaceProps {
  cards: OpenCardActions;
  zone: string;
  /** Stands there while no card is open. */
  children: ReactNode;
}

export function CardPlace({ cards, zone, children }: CardPlaceProps) {
  const { employee, profileData } = useAuthContext();
  const shiftZone = profileData?.shifts?.[0]?.time_zone;
  const { open } = useStore(cards.store);
  const drawn = useLeaving(open);
  if (!drawn) return children;
  return (
    <Card
      key={drawn.key}
      card={drawn.card}
      mayChange={mayChange(drawn.card, employee?.id)}
      isClosing={!open}
      working={drawn.working}
      onChange={cards.change}
      onSave={() => cards.save(isKnownZone(shiftZone) ? shiftZone : zone)}
      onDelete={cards.remove}
      onClose={cards.close}
    />
  );
}
