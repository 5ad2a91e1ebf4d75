export { differingPart } from './difference';
export { completeAddress, hiddenTarget, looksLikeTarget, plainAddress } from './link-target';
export { splitLinks, trimAddress, WEB_ADDRESSES } from './links';
export { plainLines, previewOf, shorten } from './preview';
export { asSeen, normalizeTypography } from './typography';
export { findNamed, holdsWords, isolated, plainLetters } from './words';
