const BARS = 30;
/** Pixels. */
const LOWEST = 2;
const HIGHEST = 20;

/** What is drawn for a recording that has not been heard yet. */
export const UNHEARD = [
  2, 4, 6, 8, 10, 12, 14, 16, 18, 20, 18, 16, 14, 12, 10, 8, 6, 4, 6, 8, 10, 12, 14, 12, 10, 8, 6, 4, 2, 4,
];

/** The heights of the bars that show how loud a recording is from its beginning to its end. */
export function barsOf(samples: Float32Array): number[] {
  const length = Math.floor(samples.length / BARS);
  const means = Array.from({ length: BARS }, (_, bar) => {
    let sum = 0;
    for (let at = bar * length; at < (bar + 1) * length; at++) sum += Math.abs(samples[at] ?? 0);
    return length > 0 ? sum / length : 0;
  });
  const loudest = Math.max(...means) || 1;
  return means.map((mean) => (mean / loudest) * (HIGHEST - LOWEST) + LOWEST);
}

/** Samples of a second; enough for thirty bars, and little to hold for a long recording. */
const RATE = 8000;

export async function waveformOf(recording: Blob): Promise<number[]> {
  try {
    const decoder = new OfflineAudioContext(1, 1, RATE);
    const sound = await decoder.decodeAudioData(await recording.arrayBuffer());
    return barsOf(sound.getChannelData(0));
  } catch (error) {
    console.warn('Failed to generate waveform:', error);
    return UNHEARD;
  }
}

/** Minutes and seconds, "01:05". */
export function clockOf(seconds: number): string {
  const whole = Number.isFinite(seconds) ? Math.floor(seconds) : 0;
  return [whole / 60, whole % 60].map((part) => String(Math.floor(part)).padStart(2, '0')).join(':');
}
