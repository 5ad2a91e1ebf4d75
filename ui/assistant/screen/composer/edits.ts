import { keepWriting } from '../../../core/session/kept';
import { toast } from '../../../core/toast';
import type { ConversationStore } from '../state';
import type { Writing } from './writing';

/** What is being changed in a message that was sent. */
export interface Edit {
  written?: string;
}

/** Under which it is kept. */
export const editName = (messageId: string) => `assistant_edit_${messageId}`;

/**
 * Nothing can be changed any more in a message that is gone, as where it is answered anew, here or in another window: what was
 * being written there goes on in the field below.
 */
export function rescueEdits(state: ConversationStore, writing: Writing): void {
  state.subscribe(({ chatId, messages }, before) => {
    // One that is empty is only being loaded.
    if (messages === before.messages || chatId !== before.chatId || messages.length === 0) return;
    const isThere = (id: string, index: number) =>
      messages[index]?.id === id || messages.some((message) => message.id === id);
    for (const [index, { id, role }] of before.messages.entries()) {
      if (role !== 'user' || isThere(id, index)) continue;
      const edit = keepWriting<Edit>(editName(id));
      const text = edit.read()?.written?.trim();
      if (!text) continue;
      edit.forget();
      writing.add(text);
      toast.info('Message replaced', 'What you were changing in it is now in the message field.');
    }
  });
}
