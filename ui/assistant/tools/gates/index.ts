export { describeAction } from './describe';
export { CONFIRMATION_PATTERN, userAskedFor } from './intent';
export { normalizeToolArgs } from './normalize';
export { validateToolArgs } from './validate';
