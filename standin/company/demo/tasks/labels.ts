/*
 * Holds the colours a label can have and the labels of both demo companies. Projects refer to a
 * label by its id and the rows of tasks by its name, so neither can change here alone: a tag that
 * matches no name is dropped without an error.
 */
import { GODAVARI, TARNFIELD } from '../workspaces';

export interface Label {
  id: number;
  workspace: number;
  name: string;
  color: string;
}

/**
 * Labels store the `hex` value, not the `key`, so a colour changed here must be changed in
 * `labels` too.
 */
export const labelPalette = [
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

/**
 * The workspace comes last because it is left out for Tarnfield.
 */
const label = (id: number, name: string, color: string, workspace = TARNFIELD): Label => ({
  id,
  workspace,
  name,
  color,
});

/**
 * Builds new objects on each call. Tasks look names up across both workspaces, so a name used
 * twice would give a task both ids.
 */
export const labels = (): Label[] => [
  label(21, 'Bug', '#EF4444'),
  label(22, 'Firmware', '#3B82F6'),
  label(23, 'Permits', '#EAB308'),
  label(24, 'Alerts', '#F97316'),
  label(25, 'Charts', '#14B8A6'),
  label(26, 'Power', '#EAB308'),
  label(27, 'Export', '#95A2B3'),
  label(28, 'Field work', '#22C55E'),
  label(29, 'Wording', '#95A2B3'),
  label(30, 'Demo', '#14B8A6'),
  label(31, 'Radio', '#8B5CF6'),
  label(32, 'Monsoon', '#3B82F6', GODAVARI),
];
