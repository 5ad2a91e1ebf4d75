import { type RefObject, useLayoutEffect } from 'react';
import type { Id } from '../../../../bridge';
import { toast } from '../../../core/toast';
import { isTypingIn } from '../../../core/window/layers';
import { isSystemMessage, type TimelineItem } from '../../data/records/message';
import { editKey, forgetEdit, readEdit } from '../item/unfinished-edits';
import type { ChatInputHandle } from './ChatInput';
import { changeDraft, joinTexts } from './drafts';

/** Puts what was being changed in a message below what stands in a field. Returns whether there was anything. */
export function rescueEdit(id: Id, key: string, isReply = false): boolean {
  const kept = editKey(id, isReply);
  const edit = readEdit(kept);
  if (!edit) return false;
  forgetEdit(kept);
  changeDraft(key, ({ text }) => ({ text: joinTexts(text, edit.text) }));
  return true;
}

/**
 * Of a deleted message nothing can be edited any more: what was being written there goes on in the field below it. A chat that has
 * ended has no such field, and none of its messages can be edited.
 */
export function useRescuedEdits(
  messages: readonly TimelineItem[],
  key: string,
  input?: RefObject<ChatInputHandle | null>,
  areReplies = false,
): void {
  useLayoutEffect(() => {
    for (const message of messages) {
      if (isSystemMessage(message) || (input && !message.is_deleted)) continue;
      if (!rescueEdit(message.id, key, areReplies) || !input) continue;
      toast.info('Message deleted', 'What you were changing in it is now in the message field.');
      if (!isTypingIn(document.activeElement)) input.current?.focus();
    }
  }, [messages, key, input, areReplies]);
}
