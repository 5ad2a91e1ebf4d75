import type { WindowEvents } from '../../core/events';
import { COMMAND_CAP, isMac, isSign } from '../../core/window/command-key';

declare module '../../core/events' {
  /** The employee pressed the keys for a command; whichever screen is open answers it. */
  interface WindowEvents {
    /** The top bar answers it, unless the screen marks an element with `data-own-search`. */
    'keyboard-search': undefined;
    'keyboard-quick-actions': undefined;
    'keyboard-close-modals': undefined;
    'keyboard-submit': undefined;
    'keyboard-show-shortcuts': undefined;
    'keyboard-navigate-up': undefined;
    'keyboard-navigate-down': undefined;
    'keyboard-go-back': undefined;
    'keyboard-go-forward': undefined;
  }
}

type Modifier = 'ctrlKey' | 'metaKey' | 'altKey' | 'shiftKey';

const COMMAND = isMac ? 'metaKey' : 'ctrlKey';
const CAPS: { [M in Modifier]?: string } = { [COMMAND]: COMMAND_CAP, altKey: isMac ? '⌥' : 'Alt' };

interface Keys {
  held?: Modifier;
  /** Where the key is on the keyboard: what it types differs with the layout, and on macOS with Alt. */
  code: string;
  /** What stands on it. */
  cap: string;
  description: string;
  /** Acts also while the employee is typing. */
  whileTyping?: boolean;
}

interface Command extends Keys {
  event: Extract<keyof WindowEvents, `keyboard-${string}`>;
}

interface Page extends Keys {
  path: string;
  name: string;
  isWrittenIn?: boolean;
}

const command = (
  event: Command['event'],
  description: string,
  held: Modifier | undefined,
  code: string,
  cap: string,
  whileTyping = false,
): Command => ({ event, description, held, code, cap, whileTyping });

export const COMMANDS: readonly Command[] = [
  command('keyboard-search', 'Search', COMMAND, 'KeyF', 'F', true),
  command('keyboard-quick-actions', 'Quick actions', COMMAND, 'KeyK', 'K'),
  command('keyboard-submit', 'Send the message', COMMAND, 'Enter', 'Enter', true),
  command('keyboard-navigate-up', 'Previous chat', 'altKey', 'ArrowUp', '↑', true),
  command('keyboard-navigate-down', 'Next chat', 'altKey', 'ArrowDown', '↓', true),
  command('keyboard-go-back', 'Previous chat', COMMAND, 'BracketLeft', '['),
  command('keyboard-go-forward', 'Next chat', COMMAND, 'BracketRight', ']'),
  command('keyboard-close-modals', 'Close what is open', undefined, 'Escape', 'Esc', true),
  command('keyboard-show-shortcuts', 'Keyboard shortcuts', COMMAND, 'Slash', '/'),
];

export const PAGES: readonly Page[] = [
  { path: '/', name: 'Home' },
  { path: '/chat', name: 'Chat', isWrittenIn: true },
  { path: '/tasks', name: 'Tasks' },
  { path: '/summary', name: 'Summaries' },
  { path: '/calendar', name: 'Calendar' },
].map((page, index) => {
  const digit = `${index + 1}`;
  const description = `Navigate to page ${digit}`;
  return { ...page, description, held: 'altKey', code: `Digit${digit}`, cap: digit };
});

/** The keys as they stand on the keyboard, such as "Ctrl F". */
export const capsOf = ({ held, cap }: Keys): string => (held ? `${CAPS[held]} ${cap}` : cap);

type Press = Pick<KeyboardEvent, 'code' | 'key' | Modifier>;

export function shortcutOf(press: Press): Command | Page | undefined {
  // On some keyboards these stand in the place of another shortcut, but everywhere they zoom.
  if (press.key === '+' || press.key === '-' || isSign(press)) return undefined;
  const held = (['ctrlKey', 'metaKey', 'altKey', 'shiftKey'] as const).filter((name) => press[name]);
  return [...COMMANDS, ...PAGES].find(
    (keys) => keys.code === press.code && held.join() === (keys.held ?? ''),
  );
}
