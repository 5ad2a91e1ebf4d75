/*
 * Lets the employee move and zoom a picture behind a fixed square frame, then saves the part seen
 * there. The crop, in the picture's own pixels, is the one state that says what is chosen.
 * Gestures, arrow keys and slider each make a new crop through `moveCrop` or `zoomCrop`, which
 * keep it inside the picture, and the frame and slider are drawn from the result. Saving hands the
 * same crop to `savePicture`.
 */
import { Minus, Plus } from 'lucide-react';
import { type KeyboardEvent, type PointerEvent, useState } from 'react';
import { Button, Dialog, DialogFooter, DialogText, DialogTitle, FieldError } from '../../core/controls';
import { useSubmit } from '../../core/controls/use-submit';
import { useAuthContext } from '../../core/session';
import { toast } from '../../core/toast';
import { type Crop, DEEPEST_ZOOM, middleCrop, moveCrop, type Size, zoomCrop, zoomOf } from './crop';
import { savePicture } from './save-picture';

/** Pixels of the frame on the screen. */
const FRAME = 288;

/**
 * The way the square goes, not the picture: with the right arrow the picture slides left.
 */
const ARROWS: Record<string, [number, number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

interface FrameProps {
  address: string;
  size: Size;
  crop: Crop;
  onChange(crop: Crop): void;
}

/** The picture lies behind a window that stays where it is. */
function CropFrame({ address, size, crop, onChange }: FrameProps) {
  // Screen pixels for one pixel of the picture. A crop of 576 gives 0.5, so a drag of 10 moves the
  // crop by 20.
  const scale = FRAME / crop.side;

  function drag({ buttons, movementX, movementY }: PointerEvent): void {
    // Moves only while the main button is held. The signs are turned because the picture follows
    // the pointer, and the square therefore goes the other way.
    if (buttons & 1) onChange(moveCrop(crop, -movementX / scale, -movementY / scale, size));
  }

  function step(event: KeyboardEvent): void {
    const arrow = ARROWS[event.key];
    if (!arrow) return;
    // Comes after the test for arrows, so that Tab and other keys keep their usual effect.
    event.preventDefault();
    // A twentieth of the square is 14.4 pixels on the screen at any zoom.
    const [dx, dy] = arrow.map((way) => (way * crop.side) / 20) as [number, number];
    onChange(moveCrop(crop, dx, dy, size));
  }

  // The wheel multiplies the zoom: a `deltaY` of 100 makes it about 0.905 times as deep, one of
  // -100 about 1.105 times.
  return (
    <button
      type="button"
      aria-label="Picture. The arrow keys move it."
      onPointerDown={(event) => event.currentTarget.setPointerCapture(event.pointerId)}
      onPointerMove={drag}
      onWheel={({ deltaY }) => onChange(zoomCrop(crop, zoomOf(crop, size) * 0.999 ** deltaY, size))}
      onKeyDown={step}
      className="relative mx-auto mt-4 block cursor-grab touch-none overflow-hidden rounded-lg bg-sunken active:cursor-grabbing"
      style={{ width: FRAME, height: FRAME }}
    >
      <img
        src={address}
        alt=""
        draggable={false}
        className="absolute top-0 left-0 max-w-none origin-top-left"
        style={{
          width: size.width * scale,
          height: size.height * scale,
          transform: `translate(${-crop.x * scale}px, ${-crop.y * scale}px)`,
        }}
      />
      {/* Most places show a face in a circle. */}
      <span className="absolute inset-0 rounded-full shadow-[0_0_0_999px_rgb(255_255_255/0.55)]" />
    </button>
  );
}

export interface ChosenPicture {
  /** Loaded, at an address in memory. */
  image: HTMLImageElement;
  name: string;
}

/** Here the employee chooses the part of a picture that becomes theirs. */
export function PictureEditor({ picture, onClose }: { picture: ChosenPicture; onClose(): void }) {
  const { image, name } = picture;
  // These are 0 until the picture is loaded, which would leave a crop without a side to divide by.
  const size = { width: image.naturalWidth, height: image.naturalHeight };
  const { employee } = useAuthContext();
  // Computed on the first render only, so another picture needs a new instance; `usePictureEditor`
  // sees to that with a key.
  const [crop, setCrop] = useState(() => middleCrop(size));
  const { submitting, error, submit } = useSubmit('Couldn’t change your picture');

  const save = () =>
    submit(async () => {
      // A failure here skips the message and the closing, so the chosen crop is still there for
      // another try.
      await savePicture({ image, crop, name }, employee?.id ?? 0);
      toast.success('Your picture is changed');
      onClose();
    });

  return (
    <Dialog open onClose={onClose} className="max-w-84">
      <DialogTitle>Profile picture</DialogTitle>
      <DialogText>Drag the picture to where you want it.</DialogText>
      <CropFrame address={image.src} size={size} crop={crop} onChange={setCrop} />
      <div className="mt-3 flex items-center gap-2.5 text-faint">
        <Minus className="size-4" />
        <input
          type="range"
          aria-label="Zoom"
          min={1}
          max={DEEPEST_ZOOM}
          step={0.01}
          value={zoomOf(crop, size)}
          onChange={(event) => setCrop(zoomCrop(crop, event.currentTarget.valueAsNumber, size))}
          className="h-4 flex-1 accent-brand"
        />
        <Plus className="size-4" />
      </div>
      {error && <FieldError className="mt-3">{error}</FieldError>}
      <DialogFooter>
        <Button variant="outline" onClick={onClose}>
          Cancel
        </Button>
        <Button working={submitting} onClick={save}>
          Save picture
        </Button>
      </DialogFooter>
    </Dialog>
  );
}
