import type { ServerAddresses } from '../../bridge';

/** What the desktop process hands to the preload script of a window. */
export interface PageSetup {
  /** The address that all pages of the application begin with. */
  home: string;
  servers: ServerAddresses;
  cpuCores: number;
  storageKey: string;
}

const SWITCH = '--rivive-page=';

/** One command-line argument for the page's process. */
export const toArgument = (setup: PageSetup): string => SWITCH + encodeURIComponent(JSON.stringify(setup));

export function fromArguments(all: string[]): PageSetup | undefined {
  const argument = all.find((one) => one.startsWith(SWITCH));
  return argument && JSON.parse(decodeURIComponent(argument.slice(SWITCH.length)));
}
