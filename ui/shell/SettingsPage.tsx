/*
 * Shows the settings as a row of tabs above one scrolling panel. The route parameter holds the
 * choice, not the component: picking a tab sets the parameter, and the render that follows checks
 * it against the table of tabs and looks up the content.
 */
import { type ComponentType, Suspense } from 'react';
import { AssistantSettingsTab } from '../assistant';
import { Tabs, tabPanel } from '../core/controls';
import { useRouteParameter } from '../core/window/navigation';
import { NotificationsTab } from './settings/NotificationsTab';
import { PreferencesTab } from './settings/PreferencesTab';
import { ReferralsTab } from './settings/ReferralsTab';
import { SETTINGS_TABS, type SettingsTab } from './settings/tables';
import { WorkspacesTab } from './settings/WorkspacesTab';

/**
 * `Record` demands an entry for each `SettingsTab`, so a tab added to that type does not compile
 * until it has a component here.
 */
const CONTENT: Record<SettingsTab, ComponentType> = {
  preferences: PreferencesTab,
  notifications: NotificationsTab,
  ai: AssistantSettingsTab,
  workspaces: WorkspacesTab,
  referrals: ReferralsTab,
};

/**
 * Given to both `Tabs` and `tabPanel`, which have to agree on it.
 */
const PANEL = 'settings-panel';

export function SettingsPage() {
  const [asked, setTab] = useRouteParameter('tab');
  // A missing or unknown value gives the first tab, so `CONTENT` is always asked for a key that it
  // has.
  const { value: tab } = SETTINGS_TABS.find(({ value }) => value === asked) ?? SETTINGS_TABS[0];
  const Content = CONTENT[tab];
  return (
    <div className="flex h-full flex-col">
      <header className="flex h-head shrink-0 items-center px-6 max-xl:px-4">
        <h1 className="text-lg font-semibold">Settings</h1>
      </header>
      <Tabs
        look="views"
        label="Settings"
        tabs={SETTINGS_TABS}
        value={tab}
        onChange={setTab}
        panel={PANEL}
        className="shrink-0 px-6 max-xl:px-4"
      />
      {/* Every tab begins at its top. */}
      <div
        key={tab}
        {...tabPanel(PANEL, tab)}
        className="scroll-y min-h-0 flex-1 pr-4 pb-8 pl-6 max-xl:pr-2 max-xl:pl-4"
      >
        <Suspense>
          <Content />
        </Suspense>
      </div>
    </div>
  );
}
