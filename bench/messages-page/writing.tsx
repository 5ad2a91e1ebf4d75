import { useEffect, useState } from 'react';
import { ChatInput } from '../../ui/chat/messages/composer/ChatInput';
import { MessageItem } from '../../ui/chat/messages/item/MessageItem';
import type { MessageItemProps } from '../../ui/chat/messages/item/types';
import type { GroupMember } from '../../ui/chat/messages/text/people';
import { VirtualList } from '../../ui/core/controls';

const ARRIVES_EVERY_MS = 50;

interface WritingProps {
  /** A field that does nothing but take text, as a measure. */
  isBare: boolean;
  messages: readonly MessageItemProps[];
  members: readonly GroupMember[];
}

/** An open chat in which somebody writes while a colleague does as well. */
export function Writing({ messages, members, isBare }: WritingProps) {
  const [items, setItems] = useState(messages);
  useEffect(() => {
    const timer = setInterval(
      () =>
        setItems((known) => [
          ...known,
          { ...(known[known.length % 12] as MessageItemProps), id: known.length },
        ]),
      ARRIVES_EVERY_MS,
    );
    return () => clearInterval(timer);
  }, []);
  return (
    <>
      <VirtualList items={items} keyOf={({ id }) => id} estimatedHeight={84} startAt="end">
        {(message) => <MessageItem {...message} groupMembers={members} hoverFullBleed />}
      </VirtualList>
      {isBare ? (
        <textarea data-chat-input className="h-20 shrink-0" />
      ) : (
        <ChatInput groupId={1} groupMembers={members} />
      )}
    </>
  );
}

/** Collects the milliseconds from each key until what it wrote is drawn. */
export function timeKeys(times: number[]): void {
  const time = ({ timeStamp }: KeyboardEvent) =>
    // What a frame draws is there when the next task begins.
    requestAnimationFrame(() => setTimeout(() => times.push(performance.now() - timeStamp)));
  window.addEventListener('keydown', time, { capture: true });
}
