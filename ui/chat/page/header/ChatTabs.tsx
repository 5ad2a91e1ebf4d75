import { MessageSquare } from 'lucide-react';
import { type Tab, Tabs } from '../../../core/controls';
import { type ChatTab, showTab, useView } from '../view';

const TABS: readonly Tab<ChatTab>[] = [{ value: 'Chat', label: 'Chat', icon: <MessageSquare /> }];

/** What is shown of the open chat. Its pins are reached by their button. */
export function ChatTabs() {
  const tab = useView((view) => view.tab);
  return (
    <Tabs
      label="Parts of the chat"
      look="views"
      tabs={TABS}
      value={tab}
      onChange={showTab}
      className="h-10 items-end border-b-0 pl-8 *:pb-1 max-xl:pl-4"
    />
  );
}
