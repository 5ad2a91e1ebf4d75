import { type ChangeEvent, Suspense, useRef, useState } from 'react';
import { onDemand } from '../../core/on-demand';
import { toast } from '../../core/toast';
import { PROFILE_PICTURE_TYPES, validateProfilePicture } from '../../core/uploads';
import type { ChosenPicture } from './PictureEditor';

const PictureEditor = onDemand(async () => (await import('./PictureEditor')).PictureEditor);

async function open(file: File): Promise<ChosenPicture> {
  const check = validateProfilePicture(file);
  if (!check.valid) throw new Error(check.error);
  const image = new Image();
  image.src = URL.createObjectURL(file);
  try {
    await image.decode();
  } catch {
    URL.revokeObjectURL(image.src);
    throw new Error('The file holds no picture that can be read.');
  }
  return { image, name: file.name };
}

/** The way to another profile picture. `pictureEditor` has to stand on the page, outside of any menu. */
export function usePictureEditor() {
  const field = useRef<HTMLInputElement>(null);
  const [picture, setPicture] = useState<ChosenPicture>();

  async function take({ currentTarget }: ChangeEvent<HTMLInputElement>): Promise<void> {
    const [file] = currentTarget.files ?? [];
    // Else the same file could not be chosen again.
    currentTarget.value = '';
    if (!file) return;
    try {
      setPicture(await open(file));
    } catch (error) {
      toast.error('Couldn’t use this picture', (error as Error).message);
    }
  }

  function close({ image }: ChosenPicture): void {
    URL.revokeObjectURL(image.src);
    // A picture that was still being saved may close after another has been chosen.
    setPicture((shown) => (shown?.image === image ? undefined : shown));
  }

  return {
    choosePicture: () => field.current?.click(),
    pictureEditor: (
      <>
        <input
          ref={field}
          type="file"
          hidden
          aria-label="Profile picture"
          accept={PROFILE_PICTURE_TYPES.join()}
          onChange={take}
        />
        <Suspense>
          {picture && (
            <PictureEditor key={picture.image.src} picture={picture} onClose={() => close(picture)} />
          )}
        </Suspense>
      </>
    ),
  };
}
