import { execFile } from 'node:child_process';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { findProgram } from '../utils/find-program';

const LIMIT_MS = 300_000;

/** Ends running conversions with the application. */
const exit = new AbortController();
process.once('exit', () => exit.abort());

/** Converts a MOV video to MP4 with the system's ffmpeg. */
export async function convertMovToMp4(mov: Uint8Array, limit = LIMIT_MS): Promise<Buffer> {
  const ffmpeg = await findProgram('ffmpeg');
  // Conversions that start in the same millisecond need folders of their own.
  const folder = await mkdtemp(join(tmpdir(), 'rivive_video_'));
  const input = join(folder, `rivive_input_${Date.now()}.mov`);
  const output = join(folder, `rivive_output_${Date.now()}.mp4`);
  try {
    await writeFile(input, mov);
    console.log('🎬 [VIDEO] Converting', input);
    await promisify(execFile)(ffmpeg, converterArguments(input, output), {
      timeout: limit,
      killSignal: 'SIGKILL',
      signal: exit.signal,
      // ffmpeg may write a lot of warnings.
      maxBuffer: Number.POSITIVE_INFINITY,
      windowsHide: true,
    });
    const mp4 = await readFile(output);
    console.log(`✅ [VIDEO] Converted: ${megabytes(mov)} MB before, ${megabytes(mp4)} MB after`);
    return mp4;
  } finally {
    await rm(folder, { recursive: true, force: true }).catch(() => {});
  }
}

const converterArguments = (input: string, output: string): string[] => [
  // Whatever its name says, the file may be a playlist that names other files of this machine, or addresses.
  ...['-f', 'mov', '-protocol_whitelist', 'file', '-i', input],
  ...['-c:v', 'libx264', '-preset', 'fast', '-crf', '23'],
  ...['-c:a', 'aac', '-b:a', '128k'],
  // With the index in front, playback can start before the whole file has arrived.
  ...['-movflags', '+faststart'],
  ...['-y', output],
];

const megabytes = (file: Uint8Array): string => (file.length / 1_048_576).toFixed(1);
