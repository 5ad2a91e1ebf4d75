import { isHeadless } from './find';

/** The switches from the command line and from the application. */
const passed = new Map<string, string | undefined>();

for (const argument of process.argv.slice(2)) {
  const [, name, value] = /^--([^=]+)(?:=(.*))?$/.exec(argument) ?? [];
  if (name) passed.set(name, value);
}

export const switches = {
  append: (name: string, value?: string) => {
    passed.set(name, value);
  },
  has: (name: string) => passed.has(name),
  value: (name: string) => passed.get(name) ?? '',
};

const LISTS = ['enable-features', 'disable-features'];

/** Chromium uses only the last of several equal switches, so lists of features are joined. */
function join(own: Record<string, string | undefined>): string[] {
  const all = new Map(Object.entries(own));
  for (const [name, value] of passed) {
    const before = all.get(name);
    all.set(name, LISTS.includes(name) && before ? `${before},${value}` : value);
  }
  return [...all].map(([name, value]) => (value === undefined ? `--${name}` : `--${name}=${value}`));
}

/** The switches by which a second start finds the running browser. */
export const profileSwitches = (profile: string): string[] => [
  `--user-data-dir=${profile}`,
  // Root cannot use Chromium's sandbox.
  ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
  '--no-first-run',
  '--no-default-browser-check',
  '--password-store=basic',
];

/** Headless Chromium otherwise draws text with uneven gaps and reports no pointer. */
const AS_ON_A_DISPLAY = [
  '--font-render-hinting=none',
  '--blink-settings=primaryPointerType=4,availablePointerTypes=4,primaryHoverType=2,availableHoverTypes=2',
];

export const browserSwitches = (profile: string): string[] => [
  '--remote-debugging-pipe',
  '--no-startup-window',
  '--disable-gpu',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--hide-crash-restore-bubble',
  '--noerrdialogs',
  // As in Electron, the application decides about new windows.
  '--disable-popup-blocking',
  '--disable-backgrounding-occluded-windows',
  // Electron's pages may play sounds before anybody has clicked.
  '--autoplay-policy=no-user-gesture-required',
  ...(isHeadless ? ['--headless', ...AS_ON_A_DISPLAY] : []),
  ...join({
    'disable-features': 'LocalNetworkAccessChecks',
    ...(isHeadless && { 'screen-info': '{1440x900}' }),
  }),
  ...profileSwitches(profile),
];
