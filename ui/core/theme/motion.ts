/** Whether the employee's system asks for no motion. The theme answers for its own; this is for what code moves. */
export const isStill = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;

/** How to scroll to where the employee asked for. */
export const glide = (): ScrollBehavior => (isStill() ? 'auto' : 'smooth');
