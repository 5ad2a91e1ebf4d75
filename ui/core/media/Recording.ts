import { watchVoice } from './voice-debug';

const MICROPHONE = {
  sampleRate: 44_100,
  channelCount: 1,
  echoCancellation: true,
  noiseSuppression: true,
};

const BITS_PER_SECOND = 96_000;
/** What the recorder writes around the sound, and what it takes beyond its rate. */
const ROOM = 0.9;

/** How long a recording can be whose file stays below a size, in whole seconds. */
export const secondsWithin = (bytes: number): number => Math.floor(((bytes * 8) / BITS_PER_SECOND) * ROOM);

/** What is being said into the microphone. It is held until the recording ends. */
export class Recording {
  /** Fails with the browser's reason when there is no microphone to be had. */
  static async start(): Promise<Recording> {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: MICROPHONE });
    const mimeType = MediaRecorder.isTypeSupported('audio/mp4') ? 'audio/mp4' : 'audio/webm;codecs=opus';
    return new Recording(new MediaRecorder(stream, { mimeType, audioBitsPerSecond: BITS_PER_SECOND }));
  }

  readonly #recorder: MediaRecorder;
  readonly #chunks: Blob[] = [];
  readonly #tellWhatCame: ReturnType<typeof watchVoice>;
  /** Milliseconds recorded before the last pause, and when the recorder went on. */
  #before = 0;
  #since = Date.now();

  private constructor(recorder: MediaRecorder) {
    this.#recorder = recorder;
    recorder.addEventListener('dataavailable', ({ data }) => {
      if (data.size > 0) this.#chunks.push(data);
    });
    recorder.start();
    this.#tellWhatCame = watchVoice(recorder.stream, recorder.mimeType);
  }

  /** Whole seconds, without the pauses. */
  get seconds(): number {
    return Math.floor(this.#milliseconds / 1000);
  }

  get #milliseconds(): number {
    return this.#before + (this.#recorder.state === 'recording' ? Date.now() - this.#since : 0);
  }

  pause(): void {
    this.#before = this.#milliseconds;
    this.#recorder.pause();
  }

  resume(): void {
    this.#since = Date.now();
    this.#recorder.resume();
  }

  /** Lets the microphone go, and answers what was said. */
  async stop(): Promise<File> {
    const ended = new Promise((resolve) => this.#recorder.addEventListener('stop', resolve, { once: true }));
    const length = this.#milliseconds;
    this.#recorder.stop();
    for (const track of this.#recorder.stream.getTracks()) track.stop();
    await ended;
    const type = this.#recorder.mimeType || 'audio/mp4';
    const extension = type.includes('mp4') ? 'm4a' : 'webm';
    const file = new File(this.#chunks, `voice_${Date.now()}.${extension}`, { type });
    this.#tellWhatCame(file, this.#chunks.length, length / 1000);
    return file;
  }
}
