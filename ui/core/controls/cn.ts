import { extendTailwindMerge } from 'tailwind-merge';

/**
 * Joins class names; of two that set the same thing the later one stays, so that a caller's classes win over a
 * control's own. It has to know the names that only our theme has.
 */
export const cn = extendTailwindMerge({
  extend: {
    theme: {
      spacing: ['rail', 'bar', 'head', 'list', 'panel', 'panel-wide'],
      animate: ['ring', 'skeleton', 'typing', 'dot', 'rise', 'sweep'],
    },
    classGroups: {
      z: [
        { z: ['sticky', 'panel', 'frame', 'drawer', 'dialog', 'menu', 'call', 'toast', 'tooltip', 'banner'] },
      ],
      overflow: ['scroll-y', 'scroll-bare'],
      duration: [{ duration: ['base', 'slow'] }],
    },
  },
});
