export { splitLinks, type TextPiece } from './links';
export { previewOf, shorten } from './preview';
export { normalizeTypography } from './typography';
export { holdsWords, isolated, plainLetters } from './words';
