import { desktop } from '../../../core/desktop';
import { imageCache } from '../../../core/images';
import { fetchStoredFile } from '../../../core/uploads';
import { findRecording } from '../media/voice/recordings';

/** What was heard is in memory already; only the desktop application can write it down, so only there more is fetched. */
async function recordingOf(audioUrl: string): Promise<Blob | undefined> {
  const heard = findRecording(audioUrl);
  if (heard || !desktop()) return heard;
  const address = await imageCache.getImageUrl(audioUrl, true);
  return address ? fetchStoredFile(address).catch(() => undefined) : undefined;
}

/** The words of a voice note, or why there are none. Never fails. */
export async function transcribe(audioUrl: string): Promise<string> {
  try {
    const recording = await recordingOf(audioUrl);
    if (!recording?.size) return 'Could not load audio. Try playing the voice note first.';
    const bridge = desktop();
    if (!bridge) return 'Transcription requires the desktop app.';
    const answer = await bridge.notification.transcribe(new Uint8Array(await recording.arrayBuffer()));
    return (answer.success ? answer.text : answer.error) || 'Transcription failed.';
  } catch (error) {
    console.error('[MessageItem] Transcription failed:', error);
    return 'Transcription failed. Please try again.';
  }
}
