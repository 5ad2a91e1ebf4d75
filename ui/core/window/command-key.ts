/** The key that is held for a command differs with the system, and so does what stands on it. */
export const isMac = /Mac/.test(navigator.userAgent);

export const COMMAND_CAP = isMac ? '⌘' : 'Ctrl';

/**
 * On a Mac the Alt key writes the signs and letters for which others have AltGr: with the 2 "@" in Spain and "€" in Britain,
 * with the L "ł" in Poland. Whoever begins a message so means no shortcut. The French have "ë" with the 2, and other ways to it.
 */
export const isSign = ({ key, altKey }: Pick<KeyboardEvent, 'key' | 'altKey'>): boolean =>
  isMac && altKey && /^(?!ë)[#$@[\]\\{|}~€‘“\p{L}]$/u.test(key);

/** The letter of a command. Where the keyboard writes others, as "м" in Russia, it has the place of the Latin one. */
export const letterOf = ({ key, code }: Pick<KeyboardEvent, 'key' | 'code'>): string =>
  (/^[a-z]$/i.test(key) ? key : code.replace('Key', '')).toLowerCase();
