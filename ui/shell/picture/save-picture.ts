/*
 * Draws the chosen square onto a small canvas, compresses it, uploads it and enters the path of
 * the upload in the profile. Each step needs the result of the one before, and a failure stops the
 * rest, so the profile changes only after the upload has succeeded.
 */
import { getFileSizeLimits } from '../../core/config';
import { fire } from '../../core/events';
import { assertOnline } from '../../core/request';
import { changeProfile } from '../../core/session';
import { blobToFile, compressImage, storageUploadService } from '../../core/uploads';
import type { Crop } from './crop';

/** Pixels: what the largest place for a face needs on a dense screen. */
const SIDE = 256;
const MIB = 1_048_576;

async function cut(image: HTMLImageElement, { x, y, side }: Crop, name: string): Promise<File> {
  // Never enlarges: a side of 800 gives 256, one of 120 stays 120, and one that rounds to 0 still
  // gives a canvas of 1.
  const length = Math.max(1, Math.min(SIDE, Math.round(side)));
  const canvas = new OffscreenCanvas(length, length);
  const pen = canvas.getContext('2d');
  if (!pen) throw new Error('Couldn’t draw the picture.');
  pen.imageSmoothingQuality = 'high';
  pen.drawImage(image, x, y, side, side, 0, 0, length, length);
  return blobToFile(await canvas.convertToBlob({ type: 'image/png' }), name);
}

async function upload(picture: File, employeeId: number): Promise<string> {
  try {
    return (await storageUploadService.uploadProfilePicture(picture, employeeId)).keyPath;
  } catch {
    throw new Error('Couldn’t upload the picture. Please try again.');
  }
}

interface ChosenPart {
  image: HTMLImageElement;
  crop: Crop;
  /** The picture's file name. */
  name: string;
}

/** Makes this part of a picture the employee's face. */
export async function savePicture({ image, crop, name }: ChosenPart, employeeId: number): Promise<void> {
  assertOnline();
  const small = await compressImage(await cut(image, crop, name), {
    maxSizeMB: getFileSizeLimits().MAX_PROFILE_PICTURE / MIB,
    maxWidthOrHeight: SIDE,
    quality: 0.9,
  });
  const picture = blobToFile(small, name);
  const profile_image = await upload(picture, employeeId);
  await changeProfile({ profile_image, file_size: picture.size });
  // Comes last, so nobody is told of a picture that the profile doesn't have yet.
  fire('profile:picture-updated');
}
