export { describeAction } from './describe';
export { CONFIRMATION_PATTERN, userAskedFor } from './intent';
export { normalizeToolArgs } from './normalize';
export { preflightAction } from './preflight';
export { validateToolArgs } from './validate';
