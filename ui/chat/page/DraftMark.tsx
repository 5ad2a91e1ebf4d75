import { Pencil } from 'lucide-react';
import type { Id } from '../../../bridge';
import { draftKey, useHasDraftIn } from '../messages/composer/drafts';
import { useHasEditIn } from '../messages/item/unfinished-edits';

/** In lists that lead to a chat: something half-written waits there. */
export const DraftMark = () => (
  <span title="Draft" className="text-faint">
    <Pencil className="size-3.5" />
  </span>
);

/** The same for tasks, by the channels of their chats. */
export function TaskDraftMark({ groupId }: { groupId?: Id }) {
  const chat = draftKey(null, groupId);
  const hasEdit = useHasEditIn(chat);
  return (useHasDraftIn(chat) || hasEdit) && <DraftMark />;
}
