/*
 * Runs the converter mostly against shell scripts, installed as ffmpeg in a folder that comes
 * first on PATH. TMPDIR points into the same folder, so a test can see whether a conversion left
 * anything behind. The playlist test needs the real ffmpeg and is skipped where that is not
 * installed.
 */
import { execFileSync } from 'node:child_process';
import { chmodSync, existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { convertMovToMp4 } from './video-converter';

let folder: string;
const temporary = () => join(folder, 'temporary');

/** Puts a program of this name on the search path, before the shell's own. */
function install(script: string): void {
  const program = join(folder, 'ffmpeg');
  writeFileSync(program, `#!/bin/sh\n${script}`);
  chmodSync(program, 0o755);
  vi.stubEnv('PATH', `${folder}:/usr/bin:/bin`);
}

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'rivive-test-'));
  mkdirSync(temporary());
  vi.stubEnv('TMPDIR', temporary());
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

describe.skipIf(process.platform === 'win32')('a film', () => {
  it('is converted apart from those that started in the same millisecond, and nothing of it stays', async () => {
    // Both input files then get the same name, so only separate folders keep the films apart.
    vi.useFakeTimers({ toFake: ['Date'], now: 1_700_000_000_000 });
    // The empty loop leaves the last argument, the output path, in the variable. The sixth
    // argument is the input path, so the output holds the arguments and then the film.
    install('for output; do :; done; { echo "$@"; cat "$6"; } > "$output"');
    const films = await Promise.all(['first', 'second'].map((film) => convertMovToMp4(Buffer.from(film))));
    // Removes the folder in front of each file name, as part of it is random.
    expect(films.map((film) => String(film).replaceAll(/\S*(?=rivive_(in|out)put)/g, ''))).toEqual(
      ['first', 'second'].map(
        (film) =>
          `-f mov -protocol_whitelist file -i rivive_input_1700000000000.mov -c:v libx264 -preset fast -crf 23 -c:a aac -b:a 128k ` +
          `-movflags +faststart -y rivive_output_1700000000000.mp4\n${film}`,
      ),
    );
    expect(readdirSync(temporary())).toEqual([]);
  });

  it.skipIf(!existsSync('/usr/bin/ffmpeg'))(
    'is no playlist that leads to another film of the machine',
    async () => {
      const film = join(folder, 'private.mp4');
      execFileSync('/usr/bin/ffmpeg', ['-f', 'lavfi', '-i', 'color=s=16x16:d=1', film], { stdio: 'ignore' });
      // The converter forces the mov format, so ffmpeg has to fail here instead of following the
      // path to the other film.
      const playlist = `#EXTM3U\n#EXT-X-TARGETDURATION:1\n#EXTINF:1,\n${film}\n#EXT-X-ENDLIST\n`;
      await expect(convertMovToMp4(Buffer.from(playlist))).rejects.toThrow('Command failed');
    },
  );

  // The limit is in milliseconds. With exec, sleep takes the place of the shell, so the kill ends
  // it directly and no child stays behind holding the output open.
  it.each([
    ['is refused by the converter', 'echo "Invalid data" >&2; exit 1', 'Invalid data', undefined],
    ['takes too long', 'exec sleep 60', 'Command failed', 50],
  ])('that %s is a failure, and nothing of it stays', async (_, script, error, limit) => {
    install(script);
    await expect(convertMovToMp4(new Uint8Array(1), limit)).rejects.toThrow(error);
    expect(readdirSync(temporary())).toEqual([]);
  });

  it.skipIf(process.platform === 'darwin')('stays as it is without a converter', async () => {
    install('exit 0');
    // What lies where the application happens to work is none of the system's programs.
    vi.stubEnv('PATH', relative('', folder));
    await expect(convertMovToMp4(new Uint8Array(1))).rejects.toThrow('ffmpeg is not installed');
  });
});
