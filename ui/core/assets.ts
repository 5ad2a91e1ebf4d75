import { desktop } from './desktop';

/** The address of a file of the packaged assets, `file_icons/PDF.png` for one. */
export function resolveAssetUrl(path: string): string {
  const file = path.replace(/^\//, '');
  return desktop()?.getAssetPath(file) ?? `/assets/${file}`;
}
