export { normalizeTypography } from './typography';
