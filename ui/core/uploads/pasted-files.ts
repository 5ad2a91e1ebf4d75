/** The names and addresses of pictures, which say nothing that the picture does not. */
export const IMAGE_LINK_PATTERN = /\.(jpe?g|png|gif|bmp|webp|svg)$/i;

/** The files that somebody pastes. Office programs put a picture of the cells beside their text, and the text is meant. */
export function pastedFiles(clipboard: DataTransfer | null): File[] {
  const files = [...(clipboard?.files ?? [])];
  const text = clipboard?.getData('text/plain').trim() ?? '';
  const isTable = /<table/i.test(clipboard?.getData('text/html') ?? '');
  const hasWords =
    text !== '' && !IMAGE_LINK_PATTERN.test(text) && !files.some(({ name }) => text.includes(name));
  return isTable || hasWords ? files.filter(({ type }) => !type.startsWith('image/')) : files;
}
