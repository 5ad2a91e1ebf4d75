/*
 * Draws the icon for a file extension. The extension is upper-cased, led through the aliases and
 * checked against the known types, and what remains unknown gets the plain text picture.
 */
import { resolveAssetUrl } from '../assets';
import { cn } from './cn';

/**
 * Each name is also a file name in `file_icons`, so a type added here needs its picture.
 */
export const FILE_TYPES =
  'AI AVI BMP CRD CSV DLL DOC DOCX DWG EPS EXE FLV GIF HTML ISO JAVS JPEG MDB MID MOV MP3 MP4 MPEG PDF PNG PPT PS PSD PUB RAR RAW RSS SVG TIFF TXT WAV WMA WEBP XML XSL ZIP'.split(
    ' ',
  );

const ALIASES: Record<string, string> = {
  XLS: 'CSV',
  XLSX: 'CSV',
  LOG: 'TXT',
  PPTX: 'PPT',
  JPG: 'JPEG',
  BLOCKMAP: 'ZIP',
  FILE: 'TXT',
};

/** The name of the picture for a file extension. */
export function fileTypePicture(extension: string): string {
  const type = extension.toUpperCase();
  // 'xlsx' becomes 'XLSX', then 'CSV'; 'pdf' has no alias and stays 'PDF'.
  const name = ALIASES[type] ?? type;
  return FILE_TYPES.includes(name) ? name : 'TXT';
}

interface FileTypeIconProps {
  /** A file extension, in any case. */
  type: string;
  width?: number;
  height?: number;
  className?: string;
}

export function FileTypeIcon({ type, width = 20, height = 24, className }: FileTypeIconProps) {
  return (
    <img
      src={resolveAssetUrl(`file_icons/${fileTypePicture(type)}.png`)}
      alt={`${type} file icon`}
      className={cn('shrink-0 object-contain', className)}
      style={{ width, height }}
    />
  );
}
