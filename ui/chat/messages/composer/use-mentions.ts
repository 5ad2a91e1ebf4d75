import { useEffect, useMemo, useState } from 'react';
import { useProfileCacheVersion } from '../../../core/images';
import { useOptionalAuthContext } from '../../../core/session';
import type { MentionBridge } from '../rich-input/mention';
import type { RichInputHandle } from '../rich-input/RichChatInput';
import { useIsGuestKnown } from '../text/agents';
import type { GroupMember } from '../text/people';
import type { Place } from './attachments';
import { changeDraft, readDraft } from './drafts';
import { toMentionCandidates, withGuest } from './mentions';
import { numbersAsText, type PickedPerson, prepareSendText } from './send-text';

/** Whoever has not come by then may never come. */
const MENTION_LOADING_WINDOW_MS = 4000;

/** Whether some of those who can be mentioned in a chat that was just opened may still be to come. */
function useMentionLoading(): boolean {
  const [isLoading, setLoading] = useState(true);
  useEffect(() => {
    const timer = setTimeout(setLoading, MENTION_LOADING_WINDOW_MS, false);
    return () => clearTimeout(timer);
  }, []);
  return isLoading;
}

/** The people who can be mentioned in a text, and the text with those who are. */
export function useMentions(place: Place, groupMembers: readonly GroupMember[], isTaskChat: boolean) {
  const isLoading = useMentionLoading();
  const isGuestKnown = useIsGuestKnown();
  const selfId = useOptionalAuthContext()?.employee?.id;
  const profiles = useProfileCacheVersion();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the profiles know the newest names
  const candidates = useMemo(
    () => toMentionCandidates(groupMembers, selfId, isTaskChat),
    [groupMembers, selfId, isTaskChat, profiles],
  );
  const bridge: MentionBridge = {
    getUsers: () => withGuest(candidates),
    canMentionAll: () => Boolean(place.groupId),
    isLoading: () => isLoading && (groupMembers.length === 0 || !isGuestKnown),
    onPick({ id, name, isAgent }) {
      if (isAgent || id === 'all') return;
      changeDraft(place.key, ({ picked = [] }) => ({ picked: [{ userName: name, userId: id }, ...picked] }));
    },
  };

  /** The text as it is to be sent, with those who were picked for it. */
  function textOf(input: RichInputHandle): { text: string; mentions: PickedPerson[] } {
    // Two colleagues may have one name: who was picked is known by the id.
    const isPerson = (id: string) => candidates.some((one) => String(one.id) === id && !one.isAgent);
    const named = new Set<string>();
    const written = input.write(({ id, label }) => {
      if (!isPerson(id)) return `@${label}`;
      named.add(id);
      return `@${id}`;
    });
    const { picked = [] } = readDraft(place.key);
    const text = prepareSendText(
      numbersAsText(written, (id) => named.has(id)),
      picked,
      candidates,
    );
    return { text, mentions: picked.filter(({ userId }) => text.includes(`@${userId}`)) };
  }

  return { bridge, textOf };
}
