/** The key that is held for a command differs with the system, and so does what stands on it. */
export const isMac = /Mac/.test(navigator.userAgent);

export const COMMAND_CAP = isMac ? '⌘' : 'Ctrl';

/**
 * On a Mac the Alt key writes the signs for which others have AltGr: "@" with the 2 in Spain and Sweden, and with the L in
 * Germany. Whoever begins a message so means no shortcut.
 */
export const isSign = ({ key, altKey }: Pick<KeyboardEvent, 'key' | 'altKey'>): boolean =>
  isMac && altKey && /^[#@[\]\\{|}~]$/.test(key);
