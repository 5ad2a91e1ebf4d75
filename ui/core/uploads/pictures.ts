import { DEFAULT_FILE_SIZE_LIMITS } from '../config';
import { inTurn } from '../data/in-turn';

const MIB = 1_048_576;

interface Budget {
  maxSizeMB?: number;
  /** Pixels of the longer side. */
  maxWidthOrHeight?: number;
  /** From 0 to 1. */
  quality?: number;
}

function failWith(message: string): () => never {
  return () => {
    throw new Error(message);
  };
}

/** The kinds of two chunks of a PNG: one says that the picture moves, the other begins its pixels. */
const [MOVES, PIXELS] = [0x6163544c, 0x49444154];

async function isMovingPng(picture: Blob): Promise<boolean> {
  for (let at = 8; at + 8 <= picture.size; ) {
    const chunk = new DataView(await picture.slice(at, at + 8).arrayBuffer());
    const kind = chunk.getUint32(4);
    if (kind === MOVES || kind === PIXELS) return kind === MOVES;
    at += 12 + chunk.getUint32(0);
  }
  return false;
}

/** Whether a picture moves: a copy of it would stand still. */
export async function isMoving(picture: Blob): Promise<boolean> {
  if (picture.type === 'image/png') return isMovingPng(picture);
  if (picture.type !== 'image/webp') return picture.type === 'image/gif';
  const head = new Uint8Array(await picture.slice(0, 21).arrayBuffer());
  const isExtended = String.fromCharCode(...head.slice(12, 16)) === 'VP8X';
  return isExtended && ((head[20] ?? 0) & 2) > 0;
}

/** Looks at some of the pixels only: a photo has millions, and a see-through picture more than a few. */
function hasTransparentPixels(pen: OffscreenCanvasRenderingContext2D): boolean {
  const { data } = pen.getImageData(0, 0, pen.canvas.width, pen.canvas.height);
  for (let alpha = 3; alpha < data.length; alpha += 400) if ((data[alpha] as number) < 255) return true;
  return false;
}

/** The picture with at most so many pixels on its longer side. The given one is closed: a photo takes 50 MB. */
function drawWithin(picture: ImageBitmap, longest: number): OffscreenCanvasRenderingContext2D {
  const scale = Math.min(1, longest / Math.max(picture.width, picture.height));
  const side = (length: number) => Math.max(1, Math.round(length * scale));
  const canvas = new OffscreenCanvas(side(picture.width), side(picture.height));
  const pen = canvas.getContext('2d') ?? failWith('Failed to get canvas context')();
  pen.imageSmoothingQuality = 'high';
  pen.drawImage(picture, 0, 0, canvas.width, canvas.height);
  picture.close();
  return pen;
}

/** Pixels of the longer side: twice those of the largest tile, for dense screens. */
const TILE = 640;

/** A page of photographs would take gigabytes at once. */
const takeTurn = inTurn(4);

/**
 * A copy of a picture that has at most so many pixels on its longer side, by default for a tile, or the picture itself where
 * that is small enough or moves. The browser holds whatever it shows with all its pixels, and long after it has gone.
 */
export async function smallCopy(picture: Blob, longest = TILE): Promise<Blob> {
  if (!/^image\/(jpeg|png|webp)$/.test(picture.type) || (await isMoving(picture))) return picture;
  return takeTurn(async () => {
    const pixels = await createImageBitmap(picture);
    if (Math.max(pixels.width, pixels.height) <= longest) {
      pixels.close();
      return picture;
    }
    // A photograph is written ten times as quickly so; others may be see-through.
    const type = picture.type === 'image/jpeg' ? picture.type : 'image/webp';
    return drawWithin(pixels, longest).canvas.convertToBlob({ type, quality: 0.85 });
  });
}

async function draw(file: File, longest: number): Promise<OffscreenCanvas> {
  const bytes = await file.arrayBuffer().catch(failWith('Failed to read file'));
  const picture = await createImageBitmap(new Blob([bytes])).catch(failWith('Failed to load image'));
  const pen = drawWithin(picture, longest);
  const { canvas } = pen;
  if (file.type !== 'image/png' || !hasTransparentPixels(pen)) {
    pen.globalCompositeOperation = 'destination-over';
    pen.fillStyle = '#ffffff';
    pen.fillRect(0, 0, canvas.width, canvas.height);
  }
  return canvas;
}

/** The picture as WebP within the budget, or the file itself where that is smaller. */
export async function compressImage(
  file: File,
  { maxSizeMB = 1, maxWidthOrHeight = 1920, quality = 0.8 }: Budget = {},
): Promise<Blob> {
  const canvas = await draw(file, maxWidthOrHeight);
  const encode = (at: number) => canvas.convertToBlob({ type: 'image/webp', quality: at });
  const first = await encode(quality).catch(failWith('Failed to compress image'));
  if (first.size < file.size && first.size <= maxSizeMB * MIB) return first;
  const second = await encode(quality / 2).catch(() => null);
  if (!second) return first.size < file.size ? first : file;
  return [first, second].reduce((best: Blob, next) => (next.size <= best.size ? next : best), file);
}

export const blobToFile = (blob: Blob, name: string): File => new File([blob], name, { type: blob.type });

export const PROFILE_PICTURE_TYPES = ['image/jpeg', 'image/jpg', 'image/png', 'image/webp'];

export function validateProfilePicture({
  type,
  size,
}: Pick<File, 'type' | 'size'>): { valid: true } | { valid: false; error: string } {
  const { MAX_PROFILE_PICTURE } = DEFAULT_FILE_SIZE_LIMITS;
  if (!PROFILE_PICTURE_TYPES.includes(type))
    return { valid: false, error: 'Invalid file type. Only JPEG, PNG, and WebP images are allowed.' };
  if (size > MAX_PROFILE_PICTURE)
    return {
      valid: false,
      error: `Image is too large. Maximum size is ${Math.round(MAX_PROFILE_PICTURE / MIB)}MB.`,
    };
  return { valid: true };
}
