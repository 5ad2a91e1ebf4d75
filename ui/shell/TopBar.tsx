/*
 * Arranges the bar across both columns of the screen frame, with the workspace at one end, a
 * search in the middle and the personal controls at the other. It passes its parts no props; the
 * path only decides which search is shown.
 */
import { useLocation } from 'react-router';
import { NotificationsBell } from './activity/NotificationsBell';
import { BreakSign } from './BreakSign';
import { ProfileDropdown } from './ProfileDropdown';
import { CompanySearch } from './search/CompanySearch';
import { TaskSearch } from './search/TaskSearch';
import { WorkspaceSwitcher } from './WorkspaceSwitcher';

export function TopBar() {
  const { pathname } = useLocation();
  // `/tasks` and `/projects/5/tasks` match, with or without a closing slash. `/projects/5` and
  // `/tasks/5` do not and get the company search.
  const isTaskList = /^\/(tasks|projects\/[^/]+\/tasks)\/?$/.test(pathname);
  return (
    <header className="z-frame col-span-2 flex items-center gap-3 pr-3 select-none">
      <WorkspaceSwitcher />
      <div className="flex-1" />
      <div className="w-105 min-w-40 shrink-99" data-walkthrough="search">
        {isTaskList ? <TaskSearch /> : <CompanySearch />}
      </div>
      {/* As wide as a toast, which stands here. */}
      <div className="flex-1 sm:min-w-85" />
      <div className="flex items-center gap-1.5 [anchor-name:--top-corner]" data-top-corner="">
        <BreakSign />
        <NotificationsBell />
        <ProfileDropdown />
      </div>
    </header>
  );
}
