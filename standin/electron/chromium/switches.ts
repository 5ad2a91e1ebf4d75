import { isHeadless } from './find';

/** The switches of the command line and of the application, which Chromium gets as they are. */
const given = new Map<string, string | undefined>();

for (const argument of process.argv.slice(2)) {
  const [, name, value] = /^--([^=]+)(?:=(.*))?$/.exec(argument) ?? [];
  if (name) given.set(name, value);
}

export const switches = {
  append: (name: string, value?: string) => {
    given.set(name, value);
  },
  has: (name: string) => given.has(name),
  value: (name: string) => given.get(name) ?? '',
};

const LISTS = ['enable-features', 'disable-features'];

/** Chromium heeds only the last of several equal switches, so that lists of features are joined. */
function join(own: Record<string, string | undefined>): string[] {
  const all = new Map(Object.entries(own));
  for (const [name, value] of given) {
    const before = all.get(name);
    all.set(name, LISTS.includes(name) && before ? `${before},${value}` : value);
  }
  return [...all].map(([name, value]) => (value === undefined ? `--${name}` : `--${name}=${value}`));
}

/** What a program needs to find the running browser and to hand it a window. */
export const profileSwitches = (profile: string): string[] => [
  `--user-data-dir=${profile}`,
  // Chromium's sandbox cannot be set up by root.
  ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
  '--no-first-run',
  '--no-default-browser-check',
  '--password-store=basic',
];

/** Without a display, text is drawn with uneven gaps and pages find neither a mouse nor a touch screen. */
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
  // Electron asks no page whether it may open a window; the application decides.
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
