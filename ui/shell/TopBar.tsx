import { ProfileDropdown } from './ProfileDropdown';
import { WorkspaceSwitcher } from './WorkspaceSwitcher';

export function TopBar() {
  return (
    <header className="z-frame col-span-2 flex items-center justify-between gap-3 pr-3 select-none">
      <WorkspaceSwitcher />
      <ProfileDropdown />
    </header>
  );
}
