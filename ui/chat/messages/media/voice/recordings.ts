import { fetchStoredFile } from '../../../../core/uploads';
import { waveformOf } from './waveform';

export interface Recording {
  /** Where memory holds it. */
  url: string;
  bars: number[];
}

/** The recordings that are loaded, by their key or address: what was heard is not fetched again for its transcript. */
const held = new Map<string, Blob>();

export const findRecording = (source: string): Blob | undefined => held.get(source);

export async function loadRecording(source: string, address: string): Promise<Recording> {
  const sound = await fetchStoredFile(address);
  const bars = await waveformOf(sound);
  held.set(source, sound);
  return { url: URL.createObjectURL(sound), bars };
}

export function dropRecording(source: string, { url }: Recording): void {
  held.delete(source);
  URL.revokeObjectURL(url);
}
