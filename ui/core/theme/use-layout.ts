import { useSyncExternalStore } from 'react';

/** The theme's `xl` and `lg`, where the arrangement of a screen changes. */
const panelsCover = window.matchMedia('(width < 1280px)');
const listsCover = window.matchMedia('(width < 1024px)');

function useMatch(query: MediaQueryList): boolean {
  return useSyncExternalStore(
    (changed) => {
      query.addEventListener('change', changed);
      return () => query.removeEventListener('change', changed);
    },
    () => query.matches,
  );
}

/** Whether the window is so narrow that side panels cover the content, and that side lists do so as well. */
export function useLayout(): { panelsCover: boolean; listsCover: boolean } {
  return { panelsCover: useMatch(panelsCover), listsCover: useMatch(listsCover) };
}
