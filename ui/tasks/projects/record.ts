/** Status, key and colour of a project, as all its screens have them. */
import type { Project, ProjectOptions } from '../data/records';
import { statusKeyToUiStatus, type TaskUiStatus } from '../data/status';

export type ProjectUiStatus = TaskUiStatus | 'archived';

/** Read only where the status has no key. */
const FORMER = new Map<string | undefined, ProjectUiStatus>([
  ['archived', 'archived'],
  ['pending', 'todo'],
  ['on_hold', 'todo'],
  ['todo', 'todo'],
  ['completed', 'done'],
  ['done', 'done'],
  ['cancelled', 'canceled'],
  ['canceled', 'canceled'],
]);

export const projectUiStatus = ({
  status_key,
  status,
}: Pick<Project, 'status_key' | 'status'>): ProjectUiStatus =>
  status_key === 'archived'
    ? 'archived'
    : (statusKeyToUiStatus.get(status_key) ?? FORMER.get(status) ?? 'inProgress');

/** "MAR" for "Mobile app redesign"; nothing where no key can be made of the name. */
export function suggestProjectKey(name: string): string {
  const words = name.split(/[\s_-]+/).filter(Boolean);
  const letters = words.length > 1 ? words.map(([first]) => first).join('') : words.join('').slice(0, 3);
  const key = toProjectKey(letters).slice(0, 4);
  return /^[A-Z]/.test(key) ? key : '';
}

/** What of a typed text can stand in a key. */
export const toProjectKey = (text: string): string =>
  text
    .replace(/[^a-z\d]/gi, '')
    .toUpperCase()
    .slice(0, 10);

/** A project may also have no key. */
export const isProjectKey = (key: string): boolean => key === '' || /^[A-Z][A-Z\d]{1,9}$/i.test(key);

export const DEFAULT_ICON = 'solar:box-bold-duotone';
export const DEFAULT_COLOUR = '#12715B';

/** Stand in for what the server's options lack. */
export const projectIconDefaults = {
  icons: [
    DEFAULT_ICON,
    'solar:rocket-2-bold-duotone',
    'solar:code-square-bold-duotone',
    'solar:smartphone-bold-duotone',
    'solar:monitor-bold-duotone',
    'solar:cart-large-2-bold-duotone',
    'solar:palette-bold-duotone',
    'solar:chart-2-bold-duotone',
  ],
  icon_colors: [DEFAULT_COLOUR, '#95A2B3', '#5E6AD2', '#3B82F6', '#8B5CF6', '#EAB308', '#F97316', '#EF4444'],
};

const isSameColour = (one: string, other?: string): boolean => one.toLowerCase() === other?.toLowerCase();

/** The colour in which a project is shown. Nobody chose the server's own default, nor the one before it. */
export const projectColour = (color?: string, options?: ProjectOptions): string =>
  !color || isSameColour(color, '#5E6AD2') || isSameColour(color, options?.default_icon_color)
    ? DEFAULT_COLOUR
    : color;
