/** The voice notes of the demo company, and what is said in them. */
export const spokenNotes: Record<string, { seconds: number; words: string }> = {
  'voice_073100.wav': {
    seconds: 42,
    words:
      'Good morning. I am at the depot, and the short ladder is gone. Do I take the long one to the upper weir, or does somebody still need it today? I leave in ten minutes.',
  },
  'voice_074000.wav': { seconds: 9, words: 'Take the long one. Nobody needs it before Thursday.' },
  'voice_105800.wav': { seconds: 18, words: 'Listen. Click, click, and then it hums. There it is again.' },
  'voice_111200.wav': {
    seconds: 26,
    words: 'Closer than this I cannot get without falling into the river. Did you hear the second click?',
  },
  'voice_091200.wav': {
    seconds: 14,
    words: 'For everyone who goes out today: tighten the bracket first, then restart the gauge.',
  },
};

/** What is said in a recording; null unless it is one of these. */
export const wordsIn = (recording: Uint8Array): string | null =>
  Object.values(spokenNotes).find(({ seconds }) => recording.length === HEADER + seconds * RATE)?.words ??
  null;

const RATE = 8000;
const HEADER = 44;

/** Loudness of one moment: words of three or four syllables that swell and fade. */
function loudness(seconds: number): number {
  const word = seconds % 1.3;
  return word > 0.95 ? 0 : Math.sin((word / 0.95) * Math.PI) * Math.abs(Math.sin(word * 11));
}

/** Nobody speaks in them: syllables of a humming tone, with pauses between the words, as a WAV file. */
export function spokenNote(seconds: number): Uint8Array {
  const samples = seconds * RATE;
  const file = Buffer.alloc(HEADER + samples);
  file.write('RIFF');
  file.writeUInt32LE(HEADER - 8 + samples, 4);
  file.write('WAVEfmt ', 8);
  // One channel of 8 bits.
  for (const [value, offset] of [
    [16, 16],
    [RATE, 24],
    [RATE, 28],
    [samples, 40],
  ] as const)
    file.writeUInt32LE(value, offset);
  for (const [value, offset] of [
    [1, 20],
    [1, 22],
    [1, 32],
    [8, 34],
  ] as const)
    file.writeUInt16LE(value, offset);
  file.write('data', 36);
  for (let at = 0; at < samples; at++) {
    const time = at / RATE;
    const pitch = 140 + 30 * Math.sin(time * 2.1);
    const tone = Math.sin(2 * Math.PI * pitch * time) + 0.5 * Math.sin(4 * Math.PI * pitch * time);
    file[HEADER + at] = 128 + Math.round(60 * loudness(time) * tone);
  }
  return file;
}
