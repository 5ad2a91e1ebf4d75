import { loadPart } from '../../../../core/on-demand';

/** A QuickTime file mostly holds what players take as MP4, and only its type keeps them from it. */
function rewrapMovAsMp4(video: Blob): string {
  console.log('[videoRemux] QuickTime file, given the type of MP4');
  return URL.createObjectURL(new Blob([video], { type: 'video/mp4' }));
}

/** Makes a video that players refuse into one that they take, and answers its address in memory; null when it cannot. */
export async function videoRemux(video: Blob, fileName = ''): Promise<string | null> {
  console.log('[videoRemux]', video.size, video.type, fileName);
  if (/^video\/(quicktime|mov)$/.test(video.type) || /\.mov$/i.test(fileName)) return rewrapMovAsMp4(video);
  const { default: mux } = await loadPart(() => import('mux.js/dist/mux-mp4.min.js'));
  const transmuxer = new mux.Transmuxer({ keepOriginalTimestamps: true, remux: true });
  const pieces: Uint8Array<ArrayBuffer>[] = [];
  transmuxer.on('data', ({ initSegment, data }) => pieces.push(initSegment, data));
  transmuxer.push(new Uint8Array(await video.arrayBuffer()));
  // All pieces have come when this returns.
  transmuxer.flush();
  if (pieces.length === 0) {
    console.warn('[videoRemux] Transmuxer produced no segments');
    return null;
  }
  const converted = new Blob(pieces, { type: 'video/mp4' });
  console.log('[videoRemux] converted', converted.size);
  return URL.createObjectURL(converted);
}
