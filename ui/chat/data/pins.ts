import { take } from './answers';
import { pinRequests } from './requests/pins';
import type { ChatId } from './state/chats';
import { pinsOf } from './state/pins';

/** Loads the pins of a chat. They come with its newest page as well. */
export async function loadPins(id: ChatId): Promise<void> {
  await take(id, pinRequests.getPinnedMessages(id), (chat, pins) => ({ ...chat, pinned: pinsOf(pins) }));
}
