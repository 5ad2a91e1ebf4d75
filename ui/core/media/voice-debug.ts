/** Tells in the console what a microphone gives, for anyone who looks for the reason of silent recordings. */
import { local } from '../storage/local';

/** "1" turns it on. */
const VOICE_DEBUG = 'rivive:voiceDebug';
const LEVEL_MS = 100;
/** Less than this, of a full scale of 1, is silence. */
const SILENCE = 0.01;
/** Bytes a second; silence takes fewer. */
const HEALTHY = 1200;

export function voiceVerdict(bytesPerSecond: number, peak: number | undefined): string {
  if (bytesPerSecond >= HEALTHY)
    return 'CAPTURE HEALTHY -> audio is good; if the server rejects it the problem is NOT the mic';
  if (peak !== undefined && peak < SILENCE)
    return 'SILENT INPUT -> mic captured nothing (check OS mute / input device)';
  return 'NEAR-EMPTY CLIP -> very little audio encoded';
}

/** Measures the loudest moment until it is asked for. */
function measurePeak(stream: MediaStream): () => number | undefined {
  const context = new AudioContext();
  const analyser = new AnalyserNode(context, { fftSize: 1024 });
  context.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(analyser.fftSize);
  let peak: number | undefined;
  const timer = setInterval(() => {
    if (context.state !== 'running') return;
    analyser.getFloatTimeDomainData(samples);
    const power = samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length;
    peak = Math.max(peak ?? 0, Math.sqrt(power));
  }, LEVEL_MS);
  return () => {
    clearInterval(timer);
    void context.close();
    return peak;
  };
}

/** Returns what is to be called with the finished recording. */
export function watchVoice(
  stream: MediaStream,
  type: string,
): (clip: Blob, chunks: number, seconds: number) => void {
  const [track] = stream.getAudioTracks();
  if (track?.muted) console.warn('[voice]', '⚠️', 'MIC IS MUTED AT OS LEVEL — capture will be silence.');
  if (local.get(VOICE_DEBUG) !== '1') return () => {};
  const { sampleRate = '?', channelCount = '?' } = track?.getSettings() ?? {};
  const { label, muted, enabled, readyState } = track ?? {};
  console.log('[voice] TRACK', {
    label: label || 'unknown',
    muted,
    enabled,
    readyState,
    sampleRate,
    channelCount,
    type,
  });
  const takePeak = measurePeak(stream);
  return ({ size }, chunks, seconds) => {
    const peak = takePeak();
    const bytesPerSecond = Math.round(size / Math.max(seconds, 0.01));
    const facts = { bytes: size, seconds: seconds.toFixed(2), bytesPerSecond, chunks, type, peak };
    console.log('[voice] CAPTURED', facts, voiceVerdict(bytesPerSecond, peak));
  };
}
