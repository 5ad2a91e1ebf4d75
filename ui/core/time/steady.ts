/** Milliseconds as of `Date.now()` when the page began. They go on evenly when somebody sets the machine's clock. */
export const steadyNow = (): number => performance.timeOrigin + performance.now();
