const MICROPHONE = {
  sampleRate: 44_100,
  channelCount: 1,
  echoCancellation: true,
  noiseSuppression: true,
};

/** What is being said into the microphone. It is held until the recording ends. */
export class Recording {
  /** Fails with the browser's reason when there is no microphone to be had. */
  static async start(): Promise<Recording> {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: MICROPHONE });
    const mimeType = MediaRecorder.isTypeSupported('audio/mp4') ? 'audio/mp4' : 'audio/webm;codecs=opus';
    return new Recording(new MediaRecorder(stream, { mimeType, audioBitsPerSecond: 96_000 }));
  }

  readonly #recorder: MediaRecorder;
  readonly #chunks: Blob[] = [];
  /** Milliseconds recorded before the last pause, and when the recorder went on. */
  #before = 0;
  #since = Date.now();

  private constructor(recorder: MediaRecorder) {
    this.#recorder = recorder;
    recorder.addEventListener('dataavailable', ({ data }) => {
      if (data.size > 0) this.#chunks.push(data);
    });
    recorder.start();
  }

  /** Whole seconds, without the pauses. */
  get seconds(): number {
    const now = this.#recorder.state === 'recording' ? Date.now() - this.#since : 0;
    return Math.floor((this.#before + now) / 1000);
  }

  pause(): void {
    this.#before += Date.now() - this.#since;
    this.#recorder.pause();
  }

  resume(): void {
    this.#since = Date.now();
    this.#recorder.resume();
  }

  /** Lets the microphone go, and answers what was said. */
  async stop(): Promise<File> {
    const ended = new Promise((resolve) => this.#recorder.addEventListener('stop', resolve, { once: true }));
    this.#recorder.stop();
    for (const track of this.#recorder.stream.getTracks()) track.stop();
    await ended;
    const type = this.#recorder.mimeType || 'audio/mp4';
    const extension = type.includes('mp4') ? 'm4a' : 'webm';
    return new File(this.#chunks, `voice_${Date.now()}.${extension}`, { type });
  }
}
