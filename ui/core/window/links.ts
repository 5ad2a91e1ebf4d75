import { servers } from '../config';
import { desktop } from '../desktop';
import { isMainWindow } from './kind';
import { navigate } from './navigation';

const OPENED = ['http:', 'https:', 'mailto:'];

/** The task whose link the address is: colleagues send these to each other. */
function taskAt({ origin, pathname, searchParams }: URL): string | null {
  const isOwn = origin === new URL(servers.website ?? servers.api).origin;
  return isOwn && pathname === '/tasks' ? searchParams.get('taskId') : null;
}

/**
 * Shows a linked task in this window, and opens any other web or mail address in the system's browser, in a browser in a new
 * tab. Whatever else it may be is left alone.
 */
export async function openLink(address: string): Promise<void> {
  if (!URL.canParse(address) || !OPENED.includes(new URL(address).protocol)) return;
  const task = isMainWindow && taskAt(new URL(address));
  if (task) return navigate(`/tasks?taskId=${encodeURIComponent(task)}`);
  const bridge = desktop();
  if (!bridge) {
    window.open(address, '_blank', 'noopener,noreferrer');
    return;
  }
  const answer = await bridge.shell.openExternal(address);
  if (!answer.success) console.error('[Links] The address could not be opened:', answer.error);
}

/** Click handler for a link or for a text that may hold some: the page itself never follows them. */
export function openClickedLink(event: Pick<Event, 'target' | 'preventDefault'>): void {
  const link = (event.target as Element).closest('a[href]');
  if (!link) return;
  event.preventDefault();
  openLink(link.getAttribute('href') ?? '');
}
