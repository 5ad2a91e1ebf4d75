const REST = 1000;
const LATEST = 10_000;

/**
 * Calls back once the page has fetched nothing for a second, or after ten: whatever can wait comes after what is on the
 * screen. Returns the operation that gives it up.
 */
export function whenAtRest(callback: () => void): () => void {
  const begun = performance.now();
  let timer = setTimeout(look, REST);

  function look(): void {
    const now = performance.now();
    const fetched = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const lastAt = Math.max(begun, ...fetched.map(({ responseEnd }) => responseEnd));
    if (now - lastAt >= REST || now - begun >= LATEST) callback();
    else timer = setTimeout(look, REST - (now - lastAt));
  }

  return () => clearTimeout(timer);
}
