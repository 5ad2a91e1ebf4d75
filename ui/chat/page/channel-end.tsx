/*
 * Stands in for the composer once a channel is closed: it says how membership ended and keeps
 * unsent text within reach. The status picks label, text and icon from one table. Unfinished edits
 * and the draft meet under one draft key, so whatever was being written appears in a single box
 * with a copy button.
 */
import { Ban, LogOut, Trash2 } from 'lucide-react';
import { Button, useCopy } from '../../core/controls';
import type { GroupConversation } from '../data/records/conversation';
import type { TimelineItem } from '../data/records/message';
import { draftKey, useDraft } from '../messages/composer/drafts';
import { useRescuedEdits } from '../messages/composer/use-rescued-edits';
import { MessageText } from '../messages/item/MessageText';

/** How the employee's part in a channel has ended. */
export const ENDS = {
  deleted: { label: 'Deleted', text: 'This channel has been deleted', Icon: Trash2 },
  removed: { label: 'Removed', text: 'You were removed from this channel', Icon: Ban },
  left: { label: 'Left', text: 'You left this channel', Icon: LogOut },
};

/**
 * The cast only gives the result its shape. A status that is not in the table yields undefined,
 * and the bar then stays without icon and text.
 */
export const endOf = ({ membership_status }: GroupConversation) =>
  ENDS[membership_status as keyof typeof ENDS] as (typeof ENDS)['left'] | undefined;

/** What somebody was writing when the channel ended: it can still be read, and taken elsewhere. */
function UnsentText({ text }: { text: string }) {
  // Copies the text as it was typed, marks included, while the box below shows it formatted.
  const { isCopied, copy } = useCopy(text);
  return (
    <section aria-label="Not sent" className="mb-3 rounded-lg border border-line px-3.5 py-2.5 text-base">
      <div className="flex items-center justify-between text-sm text-quiet">
        Not sent
        <Button size="sm" variant="quiet" onClick={copy}>
          {isCopied ? 'Copied' : 'Copy'}
        </Button>
      </div>
      <div className="max-h-40 scroll-bare">
        <MessageText text={text} />
      </div>
    </section>
  );
}

interface ClosedBarProps {
  channel: GroupConversation;
  messages: readonly TimelineItem[];
}

/** Stands where one wrote in a channel before. */
export function ClosedBar({ channel, messages }: ClosedBarProps) {
  const end = endOf(channel);
  const key = draftKey(null, channel.groupId);
  useRescuedEdits(messages, key);
  // A draft of nothing but spaces is trimmed away, and the box is not drawn.
  const unsent = useDraft(key, ({ text }) => text.trim());
  return (
    <div className="mx-8 mt-4 mb-5 shrink-0 max-xl:mx-4 max-xl:mb-4">
      {unsent && <UnsentText text={unsent} />}
      <p className="flex h-12 items-center justify-center gap-2 rounded-lg bg-ground text-sm text-quiet">
        {end && <end.Icon />}
        {end?.text}
      </p>
    </div>
  );
}
