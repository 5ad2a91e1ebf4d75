export { splitLinks, type TextPiece } from './links';
export { previewOf } from './preview';
export { normalizeTypography } from './typography';
