import type { IncomingHttpHeaders } from 'node:http';

const OF_THIS_MACHINE = /^(127\.0\.0\.1|([\w-]+\.)*localhost)(:\d+)?$/;

/**
 * Whether the application, a page of this machine or a tool asks. A browser says which page does: whatever website is open
 * beside the demo company could else read it and act in it. A foreign name in the address is one that was made to lead here.
 */
export function mayAsk({ origin, host = '' }: Pick<IncomingHttpHeaders, 'origin' | 'host'>): boolean {
  if (!OF_THIS_MACHINE.test(host)) return false;
  return !origin || origin === 'rivive://app' || OF_THIS_MACHINE.test(origin.replace(/^https?:\/\//, ''));
}
