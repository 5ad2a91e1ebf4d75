/*
 * Turns the files of a draft into attachments that can be sent. `readAttachments` takes the first
 * few and reads them side by side; for each one the kind is found, the size is checked against the
 * limit of that kind, and the content becomes text or a data URL. Pictures may be scaled down or
 * encoded anew on the way. A file that fails becomes a message in `errors` and doesn't hold up the
 * others.
 */
import { textOfFile } from '../../core/file-text';
import { newId } from '../../core/storage';
import type { AssistantAttachment } from '../../core/types';

const MB = 1024 * 1024;
export const MAX_ATTACHMENTS = 5;
const MAX_IMAGE_BYTES = 20 * MB;
const MAX_PDF_BYTES = 20 * MB;
const MAX_TEXT_FILE_BYTES = 512 * 1024;
/**
 * In pixels, for the longer side.
 */
const MAX_IMAGE_SIDE = 2048;
/** A larger picture is encoded anew, also where its sides are short enough. */
const SMALL_IMAGE_BYTES = 4 * MB;
/**
 * Counts for JPEG only; a canvas ignores it when it writes PNG.
 */
const JPEG_QUALITY = 0.88;

const IMAGE_ATTACHMENT_TYPES = ['image/png', 'image/jpeg', 'image/webp', 'image/gif'];
const TEXT_TYPES = ['application/json', 'application/xml'];
/**
 * Compared with the result of `fileExtension`, so the entries are in lower case and include whole
 * names: ".gitignore" gives "gitignore".
 */
const TEXT_FILE_EXTENSIONS = new Set(
  (
    'txt md markdown csv tsv json jsonl xml yaml yml toml ini env log html htm css scss js jsx ts tsx mjs cjs py rb go ' +
    'rs java kt swift c h cpp hpp cs php sql sh bash zsh ps1 vue svelte dart r scala lua pl graphql gql proto dockerfile ' +
    'gitignore'
  ).split(' '),
);

/** A name without a dot, such as "Dockerfile", is its own extension. */
const fileExtension = (name: string): string =>
  name
    .toLowerCase()
    .split(/[\\/.]/)
    .at(-1) ?? '';

/**
 * The first match wins. A picture is known by its type alone, while a PDF or a text is also known
 * by its extension, as browsers often give no type for source files. Undefined means that the file
 * is not supported.
 */
export function attachmentKind({ name, type }: File): AssistantAttachment['kind'] | undefined {
  const extension = fileExtension(name);
  if (IMAGE_ATTACHMENT_TYPES.includes(type)) return 'image';
  if (type === 'application/pdf' || extension === 'pdf') return 'pdf';
  const isText = type.startsWith('text/') || TEXT_TYPES.includes(type) || TEXT_FILE_EXTENSIONS.has(extension);
  return isText ? 'text' : undefined;
}

const toDataUrl = (file: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });

/** The picture no larger than the model can use. One that cannot be drawn goes as it is. */
async function downscaleImage(file: File): Promise<string> {
  const whole = () => toDataUrl(file);
  // Drawing on a canvas would keep a single frame and lose the animation.
  if (file.type === 'image/gif') return whole();
  try {
    const picture = await createImageBitmap(file);
    // Never above 1, so small pictures are not enlarged. 4096 × 1024 gives 0.5 and becomes 2048 ×
    // 1024.
    const scale = Math.min(1, MAX_IMAGE_SIDE / Math.max(picture.width, picture.height));
    if (scale === 1 && file.size < SMALL_IMAGE_BYTES) return await whole();
    const canvas = document.createElement('canvas');
    canvas.width = Math.round(picture.width * scale);
    canvas.height = Math.round(picture.height * scale);
    canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height);
    // Frees the decoded pixels now rather than at some later garbage collection.
    picture.close();
    // PNG stays PNG, which keeps transparency; the rest becomes JPEG.
    return canvas.toDataURL(file.type === 'image/png' ? 'image/png' : 'image/jpeg', JPEG_QUALITY);
  } catch {
    return whole();
  }
}

const formatLimitSize = (bytes: number): string =>
  bytes >= MB ? `${Math.floor(bytes / MB)} MB` : `${Math.ceil(bytes / 1024)} KB`;

const LIMITS = { image: MAX_IMAGE_BYTES, pdf: MAX_PDF_BYTES, text: MAX_TEXT_FILE_BYTES };

/** Fails with what the employee is told. */
async function readAttachment(file: File): Promise<AssistantAttachment> {
  const { name, size } = file;
  const kind = attachmentKind(file);
  if (!kind)
    throw new Error(`${name}: this file type isn't supported yet. Try a PDF, an image, or paste the text.`);
  // A file of exactly this size is still accepted.
  const limit = LIMITS[kind];
  const advice = kind === 'text' ? ' Paste the relevant part instead.' : '';
  if (size > limit) throw new Error(`${name} is larger than ${formatLimitSize(limit)}.${advice}`);
  const mimeType = kind === 'pdf' ? 'application/pdf' : file.type || 'application/octet-stream';
  const base = { id: newId(), name, kind, mimeType, size };
  try {
    if (kind === 'text') return { ...base, text: await textOfFile(file) };
    // The file itself may have no type, or a wrong one.
    const dataUrl =
      kind === 'image' ? await downscaleImage(file) : toDataUrl(new Blob([file], { type: mimeType }));
    // For a PDF this is still a promise. Awaiting it inside the `try` turns a failed read into the
    // message below.
    return { ...base, dataUrl: await dataUrl };
  } catch {
    throw new Error(`Couldn't read ${name}.`);
  }
}

/** Reads what can be read, and tells what is wrong with the rest. */
export async function readAttachments(
  files: readonly File[],
): Promise<{ attachments: AssistantAttachment[]; errors: string[] }> {
  // `allSettled` waits for all of them and keeps their order, where `all` would reject at the
  // first failure. Of seven files, five are read and two are skipped.
  const answers = await Promise.allSettled(files.slice(0, MAX_ATTACHMENTS).map(readAttachment));
  const errors = answers.flatMap((answer) =>
    answer.status === 'rejected' ? (answer.reason as Error).message : [],
  );
  if (files.length > MAX_ATTACHMENTS)
    errors.unshift(`You can attach up to ${MAX_ATTACHMENTS} files at a time; the rest were skipped.`);
  return {
    attachments: answers.flatMap((answer) => (answer.status === 'fulfilled' ? answer.value : [])),
    errors,
  };
}
