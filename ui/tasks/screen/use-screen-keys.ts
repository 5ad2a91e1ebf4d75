import { useEffect, useEffectEvent } from 'react';
import { isAnythingOpen, isTypingIn } from '../../core/window/layers';
import type { TasksRoute } from './route';
import { clearSelection, openComposer, viewNow } from './view';

/** The keys that act wherever the focus is on the screen: "c" for a new task, Escape to untick all. */
export function useScreenKeys({ taskId }: TasksRoute): void {
  const press = useEffectEvent((event: KeyboardEvent) => {
    if (taskId || isAnythingOpen()) return;
    if (event.key === 'Escape' && viewNow().selection.ids.size > 0) clearSelection();
    if (event.key !== 'c' || event.metaKey || event.ctrlKey || event.altKey) return;
    if (isTypingIn(event.target)) return;
    event.preventDefault();
    openComposer();
  });
  useEffect(() => {
    window.addEventListener('keydown', press);
    return () => window.removeEventListener('keydown', press);
  }, []);
}
