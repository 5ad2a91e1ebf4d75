/** By the part of the path that leads to them; the first that fits counts. */
const PAGE_NAMES = [
  ['/chat', 'Chat'],
  ['/task', 'Tasks'],
  ['/timesheet', 'Time Sheet'],
  ['/calendar', 'Calendar'],
  ['/summary', 'Summary'],
  ['/attendance', 'Attendance'],
  ['/notes', 'Notes'],
  ['/whiteboard', 'Whiteboard'],
  ['/planner', 'Planner'],
  ['/select-company', 'Select Company'],
  ['/login', 'Login'],
] as const;

export function getPageName(path: string): string {
  const lower = path.toLowerCase();
  if (lower === '/' || lower === '') return 'Dashboard';
  return PAGE_NAMES.find(([part]) => lower.includes(part))?.[1] ?? 'Rivive';
}
