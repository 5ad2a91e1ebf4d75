import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { VirtualListHandle } from '../../../core/controls';
import { toast } from '../../../core/toast';
import { rowKeyOf, type TimelineItem } from '../../data/records/message';
import type { ChatId } from '../../data/state/chats';
import type { useMessages } from '../../data/use-messages';
import { isSameChat } from '../selection';
import { headFor, type Target, useView, viewNow } from '../view';

/** A message to which somebody was led stands out for so long. */
const HIGHLIGHT_TIME = 3500;

interface Inputs {
  id: ChatId;
  chat: ReturnType<typeof useMessages>;
  rows: readonly TimelineItem[];
  list: RefObject<VirtualListHandle | null>;
}

/** Brings the reader to the message that they are on the way to. */
export function useTarget({ id, chat, rows, list }: Inputs) {
  const { loading, jumpToMessage } = chat;
  const target = useView((view) => (isSameChat(id, view.open) ? view.target : undefined));
  const [isJumping, setJumping] = useState(false);
  const [highlighted, setHighlighted] = useState<{ id: string }>();
  /** The list that the reader sees. In one that is only being drawn no row is measured yet, and a glide would miss. */
  const seen = useRef<HTMLElement>(undefined);

  async function jump(to: Target): Promise<void> {
    setJumping(true);
    const found = await jumpToMessage(to.id);
    setJumping(false);
    if (viewNow().target !== to) return;
    if (found !== null) return headFor({ ...to, id: String(found), isLoaded: true });
    headFor(undefined);
    if (!to.isQuiet) toast.warning('Message not found', 'The message might have been deleted.');
  }

  // Before the new rows are seen elsewhere.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the rest is the same whenever these are
  useLayoutEffect(() => {
    if (!target || loading || isJumping) return;
    const row = rows.find(({ id }) => id === target.id);
    if (!row && !target.isLoaded) return void jump(target);
    headFor(undefined);
    if (!row) {
      if (!target.isQuiet) toast.warning('Message not visible', 'Unable to scroll to the message.');
      return;
    }
    list.current?.scrollToKey(rowKeyOf(row), 'center', {
      smooth: !target.isLoaded && list.current.viewport === seen.current,
    });
    setHighlighted({ id: row.id });
  }, [target, rows, loading, isJumping]);

  useEffect(() => {
    seen.current = list.current?.viewport;
  });

  useEffect(() => {
    if (!highlighted) return;
    const timer = setTimeout(setHighlighted, HIGHLIGHT_TIME, undefined);
    return () => clearTimeout(timer);
  }, [highlighted]);

  return { isJumping, isLed: isJumping || target !== undefined, highlighted: highlighted?.id };
}
