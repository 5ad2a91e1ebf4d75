/**
 * For what a tab goes on with when it is loaded anew: returns what was left under the key, and leaves there what `read` returns
 * when the page goes. A browser that refuses to keep anything leaves nothing.
 */
export function overReload<Value>(key: string, read: () => Value): Value | undefined {
  window.addEventListener('pagehide', () => {
    try {
      sessionStorage.setItem(key, JSON.stringify(read() ?? null));
    } catch {
      // It begins anew.
    }
  });
  try {
    const left = sessionStorage.getItem(key);
    // A page that dies leaves nothing: what was left before that one is long over.
    sessionStorage.removeItem(key);
    return JSON.parse(left ?? 'null') ?? undefined;
  } catch {
    return undefined;
  }
}
