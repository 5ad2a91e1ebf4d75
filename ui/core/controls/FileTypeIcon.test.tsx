/*
 * Checks how an extension is turned into a picture name, that the type list and the image folder
 * agree, and that the alt text keeps the caller's spelling while the address uses the mapped name.
 */
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { FILE_TYPES, FileTypeIcon, fileTypePicture } from './FileTypeIcon';

afterEach(cleanup);

it.each([
  ['xlsx', 'CSV'],
  ['xls', 'CSV'],
  ['log', 'TXT'],
  ['pptx', 'PPT'],
  ['JPG', 'JPEG'],
  ['webp', 'WEBP'],
  ['blockmap', 'ZIP'],
  ['file', 'TXT'],
  ['', 'TXT'],
  ['constructor', 'TXT'],
])('shows a file of type "%s" as %s', (type, picture) => {
  expect(fileTypePicture(type)).toBe(picture);
});

it('has a picture for every known type', () => {
  // The glob's keys are paths, compared both ways: a picture without a type fails too.
  const pictures = Object.keys(import.meta.glob('../../../public/assets/file_icons/*.png'));
  const names = pictures.map((path) => path.replace(/.*\/(.*)\.png/, '$1'));
  expect(names.toSorted()).toEqual(FILE_TYPES.toSorted());
  expect(names).toHaveLength(41);
});

it('is named by the type as it was given', () => {
  render(<FileTypeIcon type="xlsx" />);
  expect(screen.getByAltText('xlsx file icon').getAttribute('src')).toBe('/assets/file_icons/CSV.png');
});
