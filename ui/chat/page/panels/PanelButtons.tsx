/*
 * Two header buttons that read the view state and change it: one switches between the pins tab and
 * the chat, the other turns to the find panel. Neither keeps state of its own, so they also follow
 * changes made elsewhere.
 */
import { Pin, Search } from 'lucide-react';
import { Button, IconButton } from '../../../core/controls';
import { pinnedOnce } from '../../data/state/pins';
import { me } from '../../data/store';
import { usePinnedMessages } from '../../data/use-pinned-messages';
import { showTab, turnToFind, useView } from '../view';

/** Leads to what is kept at hand in the open chat, where there is anything. */
export function PinsButton() {
  const { groupId, conversationId } = useView((view) => view.open);
  const isOnPins = useView((view) => view.tab === 'Pins');
  const { pinnedMessages } = usePinnedMessages({ groupId, conversationId });
  const count = pinnedOnce(pinnedMessages, me()).length;
  // On the pins tab the button stays even at zero; otherwise unpinning the last message would take
  // away this way back to the chat.
  if (count === 0 && !isOnPins) return null;
  return (
    <Button
      variant="quiet"
      size="sm"
      title="Pinned messages"
      aria-label={`Pinned messages, ${count}`}
      aria-pressed={isOnPins}
      onClick={() => showTab(isOnPins ? 'Chat' : 'Pins')}
      className="aria-pressed:bg-black/5 aria-pressed:text-ink"
    >
      <Pin className="rotate-45" />
      {count}
    </Button>
  );
}

export function FindButton() {
  const isFinding = useView((view) => view.side?.kind === 'find');
  return (
    <IconButton
      label="Find in chat"
      aria-expanded={isFinding}
      // It acts by where somebody is.
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => turnToFind(true)}
      className="max-md:hidden"
    >
      <Search />
    </IconButton>
  );
}
