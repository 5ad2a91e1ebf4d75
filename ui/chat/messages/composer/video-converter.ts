import { desktop } from '../../../core/desktop';

export const needsConversion = ({ name, type }: File): boolean =>
  /\.mov$/i.test(name) || type === 'video/quicktime';

/** A film that every colleague can play; the film itself where nothing here can make one. */
export async function convertMovToMp4(file: File): Promise<File> {
  try {
    const bytes = new Uint8Array(await file.arrayBuffer());
    const answer = await desktop()?.video.convertMovToMp4(bytes);
    if (!answer?.success || !answer.data) return file;
    const name = file.name.replace(/\.mov$/i, '.mp4');
    return new File([answer.data as Uint8Array<ArrayBuffer>], name, {
      type: 'video/mp4',
      lastModified: file.lastModified,
    });
  } catch (error) {
    console.warn('[ChatInput] The film stays as it is:', error);
    return file;
  }
}
