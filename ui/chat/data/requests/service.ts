import { activityRequests } from './activities';
import { searchRequests } from './search';

/** The employee API's chats, and what is told by the same requests. */
export const chatService = { ...activityRequests, ...searchRequests };
