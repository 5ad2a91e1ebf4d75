/** How the screen of the tasks shows them at the moment. Its parts read it, and change it by the steps below. */
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { forgetOnWorkspaceChange } from '../../core/data/workspace';
import { overReload } from '../../core/storage/over-reload';
import { typeAhead } from '../../core/window/typed-ahead';
import type { Column } from '../data/board/state';
import type { TaskFilters } from '../data/listing';
import type { TaskPriority } from '../data/records';
import type { TaskUiStatus } from '../data/status';
import { type DisplayOptions, keepDisplay, readDisplay } from './display';
import { NewProjectDialog, NewTaskComposer } from './places';
import { NOTHING_SELECTED, type Selection, selectionAfter } from './selection';

/** With what a new task begins. */
export interface ComposerDefaults {
  status?: TaskUiStatus;
  priority?: TaskPriority;
  /** Null for a personal task. */
  projectId?: number | null;
}

export type AssigneeFilter = 'all' | 'me' | 'others' | 'unassigned';

export interface View {
  tab: 'all' | Column;
  filters: TaskFilters;
  /** Of a project's tasks. */
  assignee: AssigneeFilter;
  display: DisplayOptions;
  /** The new task that is being written. */
  composer?: ComposerDefaults;
  /** The task that stands in its form while it is the open one. */
  editing?: number;
  isScopeMenuOpen?: boolean;
  isNewProjectOpen?: boolean;
  selection: Selection;
  /** The task that has just changed. */
  flash?: number;
}

export const NO_FILTERS: TaskFilters = { priorities: [], labels: [], projects: [] };

const begin = (): View => ({
  tab: 'all',
  filters: NO_FILTERS,
  assignee: 'all',
  display: readDisplay(),
  selection: NOTHING_SELECTED,
});

const store = createStore(begin);
const leaveScreen = () => store.setState(begin(), true);
forgetOnWorkspaceChange(leaveScreen);

export const viewNow = store.getState;
export const useView = <T>(choose: (view: View) => T): T => useStore(store, choose);

/** The forms that were open when the page was loaded anew: the rest of a sentence would go elsewhere, or nowhere. */
let formsLeft = overReload('task_forms', () => {
  const { editing, composer, isNewProjectOpen } = viewNow();
  return { editing, composer, isNewProjectOpen };
});

/** To be called when the screen is shown; returns what ends it: it begins anew when it is shown again. */
export function enterScreen(): () => void {
  leaveScreen();
  const { editing, composer, isNewProjectOpen } = formsLeft ?? {};
  formsLeft = undefined;
  changeView({ editing });
  if (composer) openComposer(composer);
  if (isNewProjectOpen) openNewProject();
  return leaveScreen;
}

export const changeView = (change: Partial<View>): void => store.setState(change);

export function changeDisplay(change: Partial<DisplayOptions>): void {
  const display = { ...viewNow().display, ...change };
  keepDisplay(display);
  changeView({ display });
}

/** What is typed from now on is for the new task, also while its form is still on its way. */
export function openComposer(composer: ComposerDefaults = {}): void {
  if (!NewTaskComposer.isLoaded()) typeAhead();
  changeView({ composer });
}

/** The same for a new project. */
export function openNewProject(): void {
  if (!NewProjectDialog.isLoaded()) typeAhead();
  changeView({ isNewProjectOpen: true });
}

/** A row shines for so long after it has changed. */
const FLASH_MS = 1300;

export function flashTask(flash: number): void {
  changeView({ flash });
  setTimeout(() => viewNow().flash === flash && changeView({ flash: undefined }), FLASH_MS);
}

export const select = (id: number, order: readonly number[] | undefined): void =>
  changeView({ selection: selectionAfter(viewNow().selection, id, order) });
export const clearSelection = (): void => changeView({ selection: NOTHING_SELECTED });

export const clearFilters = (): void => changeView({ filters: NO_FILTERS, assignee: 'all' });
