type Log = (...values: unknown[]) => void;

export interface Logger {
  debug: Log;
  info: Log;
  warn: Log;
  error: Log;
  /** A logger whose prefix goes on with this name. */
  child(name: string): Logger;
}

/** A logger that writes warnings and errors with the UTC time of day; debug and info stay silent. */
export function createLogger({ prefix = '', enabled = true } = {}): Logger {
  const head = () => `${new Date().toISOString().slice(11, 19)} ${prefix && `[${prefix}]`}`;
  const silent = () => {};
  return {
    debug: silent,
    info: silent,
    warn: enabled ? (...values) => console.warn(head(), ...values) : silent,
    error: enabled ? (...values) => console.error(head(), ...values) : silent,
    child: (name) => createLogger({ prefix: prefix ? `${prefix}:${name}` : name, enabled }),
  };
}
