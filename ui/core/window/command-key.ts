/** The key that is held for a command differs with the system, and so does what stands on it. */
export const isMac = /Mac/.test(navigator.userAgent);

export const COMMAND_CAP = isMac ? '⌘' : 'Ctrl';
