import { desktop } from '../desktop';

const OPENED = ['http:', 'https:', 'mailto:'];

/** Opens a web or mail address in the system's browser, in a browser in a new tab. Any other address is left alone. */
export async function openLink(address: string): Promise<void> {
  if (!URL.canParse(address) || !OPENED.includes(new URL(address).protocol)) return;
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
