import { activityRequests } from './activities';
import { announcementRequests } from './announcements';
import { channelRequests } from './channels';
import { contactRequests } from './contacts';
import { fileRequests } from './files';
import { mediaRequests } from './media';
import { messageRequests } from './messages';
import { peopleRequests } from './people';
import { pinRequests } from './pins';
import { readMarkRequests } from './read-marks';
import { searchRequests } from './search';
import { threadRequests } from './threads';

/** The employee API's chats, and what is told by the same requests. */
export const chatService = {
  ...activityRequests,
  ...announcementRequests,
  ...channelRequests,
  ...contactRequests,
  ...fileRequests,
  ...mediaRequests,
  ...messageRequests,
  ...peopleRequests,
  ...pinRequests,
  ...readMarkRequests,
  ...searchRequests,
  ...threadRequests,
};
