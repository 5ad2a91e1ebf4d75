/** A page that was frozen cannot tell since when. */
const UNKNOWN_ABSENCE = 30_000;

/**
 * Calls back whenever the employee comes back to this window, with the time away in milliseconds, and returns the
 * operation that ends it. Another window in front counts as away: those of the desktop application are never hidden.
 */
export function onReturn(returned: (awayMs: number) => void): () => void {
  let leftAt = document.hidden ? Date.now() : undefined;

  const leave = () => {
    leftAt ??= Date.now();
  };
  const comeBack = () => {
    if (document.hidden || leftAt === undefined) return;
    const awayMs = Date.now() - leftAt;
    leftAt = undefined;
    returned(awayMs);
  };
  const thaw = () => {
    leftAt ??= Date.now() - UNKNOWN_ABSENCE;
    comeBack();
  };

  const ended = new AbortController();
  const { signal } = ended;
  document.addEventListener('visibilitychange', () => (document.hidden ? leave() : comeBack()), { signal });
  window.addEventListener('blur', leave, { signal });
  window.addEventListener('focus', comeBack, { signal });
  document.addEventListener('resume', thaw, { signal });
  window.addEventListener('pageshow', (event) => event.persisted && thaw(), { signal });
  return () => ended.abort();
}
