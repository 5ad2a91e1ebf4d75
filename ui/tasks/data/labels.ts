import { invalidate, queryClient, useAnswer } from '../../core/data/queries';
import type { LabelPaletteRow, TaskLabel } from './records';
import { taskService } from './service';

/** The colours of labels, until the server sends others. */
export const labelPalette: LabelPaletteRow[] = [
  { key: 'grey', name: 'Grey', hex: '#95A2B3' },
  { key: 'dark_grey', name: 'Dark grey', hex: '#4B5563' },
  { key: 'purple', name: 'Purple', hex: '#8B5CF6' },
  { key: 'blue', name: 'Blue', hex: '#3B82F6' },
  { key: 'teal', name: 'Teal', hex: '#14B8A6' },
  { key: 'green', name: 'Green', hex: '#22C55E' },
  { key: 'yellow', name: 'Yellow', hex: '#EAB308' },
  { key: 'orange', name: 'Orange', hex: '#F97316' },
  { key: 'red', name: 'Red', hex: '#EF4444' },
  { key: 'pink', name: 'Pink', hex: '#EC4899' },
];

interface Labels {
  labels: TaskLabel[];
  palette: LabelPaletteRow[];
}

const KEY = ['task labels'];
/** No event tells of a label that a colleague has made: anyone who opens a list of them later has them loaded again. */
const FRESH_MS = 10_000;
const NONE: Labels = { labels: [], palette: labelPalette };

async function loadLabels(): Promise<Labels> {
  const { labels, palette } = await taskService.getTaskLabels();
  return { labels, palette: palette.length ? palette : labelPalette };
}

/** The labels of the workspace. Where they could not be loaded there is a `retry`, and new ones can still be made. */
export function useTaskLabels(): Labels & { loaded: boolean; retry?(): void } {
  const question = { queryKey: KEY, queryFn: loadLabels, staleTime: FRESH_MS };
  const { value = NONE, loading, error, reload } = useAnswer(question);
  return { ...value, loaded: !loading, ...(error && { retry: () => void reload() }) };
}

/** The labels with these ids, in their order, out of all that there are at this moment. */
export const labelsNamed = (
  ids: readonly number[],
  labels: readonly TaskLabel[] = queryClient.getQueryData<Labels>(KEY)?.labels ?? [],
): TaskLabel[] => ids.flatMap((id) => labels.find((label) => label.id === id) ?? []);

const MOST_CHARACTERS = 50;

/** Makes a label for everybody in the workspace. */
export async function addTaskLabel(name: string, color: string): Promise<TaskLabel> {
  const text = [...name.trim()].slice(0, MOST_CHARACTERS).join('');
  const made = await taskService.createTaskLabel(text, color);
  const label = { id: made.id, name: made.name ?? text, color: made.color ?? color };
  const isAlone = queryClient.getQueryData(KEY) === undefined;
  queryClient.setQueryData<Labels>(KEY, ({ labels, palette } = NONE) => ({
    labels: [...labels.filter(({ id }) => id !== label.id), label],
    palette,
  }));
  // The others could not be loaded before.
  if (isAlone) invalidate(...KEY);
  return label;
}
