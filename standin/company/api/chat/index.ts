/** The chat, a file for each subject. */
import type { EmployeeContext, Endpoints } from '../../server/endpoints';
import { colleagues } from './colleagues';
import { contacts } from './contacts';
import { editing } from './editing';
import { forwarding } from './forwarding';
import { groups } from './groups';
import { linkPreview } from './link-preview';
import { media } from './media';
import { pins } from './pins';
import { reactions } from './reactions';
import { readMarks } from './read-marks';
import { reading } from './reading';
import { replies } from './replies';
import { searches } from './search';
import { sending } from './sending';
import { threads } from './threads';

export { chatOf, chatOfGroup, chatOfTwo } from './chats';
export { messageRecord } from './message-record';
export { contentOf, writeMessage } from './sending';

/**
 * Merges the tables of all subjects into one, keyed by method and path. A new subject is served
 * through this table only once it is spread here. If two subjects had the same key, the later one
 * would silently replace the earlier, so keys must differ between files.
 */
export const chat: Endpoints<EmployeeContext> = {
  ...contacts,
  ...reading,
  ...sending,
  ...editing,
  ...forwarding,
  ...readMarks,
  ...reactions,
  ...pins,
  ...groups,
  ...threads,
  ...replies,
  ...searches,
  ...media,
  ...colleagues,
  ...linkPreview,
};
