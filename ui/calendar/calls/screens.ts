/*
 * Picks one of two sets of call screens: a valid stored choice wins, then a valid build setting,
 * then 'modern'.
 */
import { local } from '../../core/storage/local';

type CallScreens = 'classic' | 'modern';

const CHOICE_KEY = 'dovuze_duvo_zi';
const known = (value?: string | null): CallScreens | undefined =>
  value === 'classic' || value === 'modern' ? value : undefined;

/** The employee's choice, else that of the build. */
export const getCallUiChoice = (): CallScreens =>
  known(local.get(CHOICE_KEY)) ?? known(import.meta.env.VITE_CALL_SCREENS) ?? 'modern';
