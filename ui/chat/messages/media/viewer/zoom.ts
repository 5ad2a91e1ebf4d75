export const ZOOM_MIN = 1;
export const ZOOM_MAX = 3;

/** How somebody looks at a picture. */
export interface PictureView {
  zoom: number;
  /** Degrees clockwise; they go on rising, so that each turn moves the same way. */
  rotation: number;
  /** Pixels by which it was moved. */
  x: number;
  y: number;
}

export const WHOLE: PictureView = { zoom: ZOOM_MIN, rotation: 0, x: 0, y: 0 };

/** A picture that is whole again stands in its middle again. */
export function zoomTo(view: PictureView, zoom: number): PictureView {
  const held = Math.round(Math.min(ZOOM_MAX, Math.max(ZOOM_MIN, zoom)) * 10) / 10;
  return held === ZOOM_MIN ? { ...view, zoom: held, x: 0, y: 0 } : { ...view, zoom: held };
}

export const rotate = (view: PictureView): PictureView => ({ ...view, rotation: view.rotation + 90 });
