import { createElement, Fragment, type ReactNode } from 'react';

/** Pieces of one text that stand beside each other for good, and so need no keys. */
export const joinPieces = (pieces: readonly ReactNode[]): ReactNode =>
  createElement(Fragment, null, ...pieces);
