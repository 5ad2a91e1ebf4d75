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

interface TaskDraftMarkProps {
  /** The channel of the task's chat. */
  groupId?: Id;
  /** Something else of the task waits half-written. */
  isBegun: boolean;
}

/** The same for tasks. */
export function TaskDraftMark({ groupId, isBegun }: TaskDraftMarkProps) {
  const chat = draftKey(null, groupId);
  const hasEdit = useHasEditIn(chat);
  return (useHasDraftIn(chat) || hasEdit || isBegun) && <DraftMark />;
}
