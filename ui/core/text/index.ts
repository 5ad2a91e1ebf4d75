export { splitLinks, type TextPiece } from './links';
export { normalizeTypography } from './typography';
