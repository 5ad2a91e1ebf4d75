/*
 * Draws the row of tabs under the header. The chosen tab lives in the view, which is read here and
 * told of a change through showTab, so this component keeps no state.
 */
import { Images, MessageSquare, MessagesSquare } from 'lucide-react';
import { type Tab, Tabs } from '../../../core/controls';
import { type ChatTab, showTab, useView } from '../view';

const TABS: readonly Tab<ChatTab>[] = [
  { value: 'Chat', label: 'Chat', icon: <MessageSquare /> },
  { value: 'Media', label: 'Files & media', icon: <Images /> },
];
/**
 * Built on the shared two, so a tab added there turns up in channels as well, before Threads.
 */
const CHANNEL_TABS: typeof TABS = [...TABS, { value: 'Threads', label: 'Threads', icon: <MessagesSquare /> }];

/** What is shown of the open chat. Its pins are reached by their button. */
export function ChatTabs() {
  const tab = useView((view) => view.tab);
  const isChannel = useView((view) => view.open.groupId !== undefined);
  return (
    <Tabs
      label="Parts of the chat"
      look="views"
      tabs={isChannel ? CHANNEL_TABS : TABS}
      value={tab}
      onChange={showTab}
      className="h-10 items-end border-b-0 pl-8 *:pb-1 max-xl:pl-4"
    />
  );
}
