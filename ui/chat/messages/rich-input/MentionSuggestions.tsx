import type { Ref } from 'react';
import { Popover, PopoverAnchor, PopoverContent } from '../../../core/controls';
import { type MentionCandidate, MentionList, type MentionListHandle } from '../text/MentionList';
import type { Suggestion } from './mention';

const stay = (event: Event) => event.preventDefault();

/** The second press of a double click on the button that has opened the list. */
const stayForButton = (event: Event) =>
  (event.target as Element).closest('[data-offers-people]') && event.preventDefault();

interface MentionSuggestionsProps {
  suggestion: Suggestion;
  entries: readonly MentionCandidate[];
  loading: boolean;
  onPick(candidate: MentionCandidate): void;
  onClose(): void;
  /** Takes the keys that were pressed in the text. */
  ref: Ref<MentionListHandle>;
}

/** The list of people above the "@" for which they are offered. The text keeps the focus. */
export function MentionSuggestions({
  suggestion,
  entries,
  loading,
  onPick,
  onClose,
  ref,
}: MentionSuggestionsProps) {
  return (
    <Popover open onOpenChange={onClose}>
      <PopoverAnchor virtualRef={{ current: { getBoundingClientRect: () => suggestion.rect } }} />
      <PopoverContent
        aria-label="Mention someone"
        side="top"
        align="start"
        sideOffset={8}
        onOpenAutoFocus={stay}
        onCloseAutoFocus={stay}
        onFocusOutside={stay}
        onPointerDownOutside={stayForButton}
        className="group overflow-visible p-0"
      >
        <MentionList
          ref={ref}
          externalKeyNav
          itemsOverride={entries}
          searchQuery={suggestion.query}
          loading={loading}
          onSelectUser={onPick}
          onClose={onClose}
        />
        <i className="absolute -bottom-1.25 left-3 size-2.5 rotate-45 border-r border-b border-line bg-surface group-data-[side=bottom]:hidden" />
      </PopoverContent>
    </Popover>
  );
}
