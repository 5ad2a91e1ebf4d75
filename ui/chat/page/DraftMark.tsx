import { Pencil } from 'lucide-react';
import type { Id } from '../../../bridge';
import { draftKey, useHasDraftIn } from '../messages/composer/drafts';
import { useHasEditIn } from '../messages/item/unfinished-edits';

/** Whether something half-written waits in a chat, as drafts name it: a message, a reply or an edit. */
export function useIsWritten(chat: string): boolean {
  const hasEdit = useHasEditIn(chat);
  return useHasDraftIn(chat) || hasEdit;
}

/** In lists that lead to a chat: something half-written waits there. */
export const DraftMark = () => (
  <span title="Draft" className="text-faint">
    <Pencil className="size-3.5" />
  </span>
);

/** The same for tasks, by the channels of their chats. */
export const TaskDraftMark = ({ groupId }: { groupId?: Id }) =>
  useIsWritten(draftKey(null, groupId)) && <DraftMark />;
