/** The square of a picture that is kept, in the picture's own pixels. */
export interface Crop {
  x: number;
  y: number;
  side: number;
}

export interface Size {
  width: number;
  height: number;
}

export const DEEPEST_ZOOM = 4;

const between = (least: number, value: number, most: number) => Math.min(Math.max(value, least), most);

/** The same square as far inside the picture as it has to be. */
const inside = ({ x, y, side }: Crop, { width, height }: Size): Crop => ({
  x: between(0, x, width - side),
  y: between(0, y, height - side),
  side,
});

export const moveCrop = (crop: Crop, dx: number, dy: number, size: Size): Crop =>
  inside({ ...crop, x: crop.x + dx, y: crop.y + dy }, size);

/** The square about the same centre; at 1 it takes all that the shorter side has. */
export function zoomCrop(crop: Crop, zoom: number, size: Size): Crop {
  const side = Math.min(size.width, size.height) / between(1, zoom, DEEPEST_ZOOM);
  const grown = (side - crop.side) / 2;
  return inside({ x: crop.x - grown, y: crop.y - grown, side }, size);
}

export const zoomOf = (crop: Crop, { width, height }: Size): number => Math.min(width, height) / crop.side;

/** The middle of the picture, which is where people put faces. */
export const middleCrop = (size: Size): Crop =>
  zoomCrop({ x: size.width / 2, y: size.height / 2, side: 0 }, 1, size);
