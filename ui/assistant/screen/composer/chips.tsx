/*
 * Draws what is attached to a draft: pasted text by its beginning, a picture by a preview, and
 * another file by its extension, name and size. `Chip` gives them the same frame and remove
 * button. `usePreview` makes an object URL for a picture and revokes it when the file changes or
 * the chip goes. Until that URL is there, or if the picture can't be shown, `AttachmentChip` falls
 * back to the plain file card.
 */
import { File as FileIcon, X } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import { cn } from '../../../core/controls';
import { formatFileSize } from '../../../core/toast/format-file-size';
import { smallCopy } from '../../../core/uploads';

interface ChipProps {
  removeLabel: string;
  className?: string;
  onRemove(): void;
  children: ReactNode;
}

/**
 * The remove button is transparent until the chip is hovered or the button has keyboard focus, so
 * it can still be reached without a mouse.
 */
const Chip = ({ removeLabel, className, onRemove, children }: ChipProps) => (
  <li className={cn('group relative h-19 shrink-0 rounded-md border border-line bg-sunken', className)}>
    {children}
    <button
      type="button"
      aria-label={removeLabel}
      title={removeLabel}
      onClick={onRemove}
      className="absolute -top-1.5 -right-1.5 grid size-4.5 place-items-center rounded-full border border-edge bg-surface text-quiet opacity-0 transition-colors group-hover:opacity-100 hover:border-ink hover:text-ink focus-visible:opacity-100"
    >
      <X className="size-3" />
    </button>
  </li>
);

/** Characters of a text in its chip, where no more than four lines show. */
const MOST_SHOWN = 400;

/** A long text that was pasted, by its first lines. */
export const PastedTextChip = ({ text, onRemove }: { text: string; onRemove(): void }) => (
  <Chip removeLabel="Remove pasted content" className="w-46" onRemove={onRemove}>
    <span className="line-clamp-4 h-16 overflow-hidden px-2 pt-1.5 font-mono text-2xs leading-3.75 whitespace-pre text-quiet">
      {text.slice(0, MOST_SHOWN)}
    </span>
    <span className="absolute right-1.5 bottom-1.5 rounded-sm border border-line bg-surface px-1.5 text-2xs font-medium text-quiet">
      PASTED
    </span>
  </Chip>
);

/**
 * Finds pictures by name when the file carries no image type.
 */
const PICTURE = /\.(jpe?g|png|gif|webp|svg)$/i;

/**
 * Undefined for files that are no pictures, and for pictures until their copy is ready.
 */
function usePreview(file: File): string | undefined {
  const [url, setUrl] = useState<string>();
  const isPicture = file.type.startsWith('image/') || PICTURE.test(file.name);
  useEffect(() => {
    if (!isPicture) return;
    let made = '';
    // Set by the cleanup. A copy that is ready only afterwards then makes no URL, which nobody
    // would be left to revoke.
    let isOver = false;
    const show = (picture: Blob) => {
      if (isOver) return;
      made = URL.createObjectURL(picture);
      setUrl(made);
    };
    // Where no small copy can be made, the file itself is shown.
    void smallCopy(file).then(show, () => show(file));
    return () => {
      isOver = true;
      // An object URL holds its data in memory until it is revoked.
      URL.revokeObjectURL(made);
    };
  }, [file, isPicture]);
  return url;
}

export function AttachmentChip({ file, onRemove }: { file: File; onRemove(): void }) {
  const preview = usePreview(file);
  // Set when the browser can't display the preview, as with a damaged picture. The card then stays
  // for as long as this chip is mounted.
  const [isBroken, setBroken] = useState(false);
  const { name } = file;
  if (preview && !isBroken)
    return (
      <Chip removeLabel="Remove attachment" className="w-19" onRemove={onRemove}>
        <img
          src={preview}
          alt={name}
          title={name}
          onError={() => setBroken(true)}
          className="size-full rounded-md object-cover"
        />
      </Chip>
    );
  return (
    <Chip removeLabel="Remove attachment" className="flex w-50 flex-col p-2" onRemove={onRemove}>
      <span className="flex items-center gap-1.5 text-2xs font-medium text-quiet">
        <FileIcon className="size-4 shrink-0" />
        <span className="truncate">{name.split('.').at(-1)?.toUpperCase()}</span>
      </span>
      <span className="mt-auto truncate text-sm font-medium" title={name}>
        {name}
      </span>
      <span className="text-2xs text-faint">{formatFileSize(file.size)}</span>
    </Chip>
  );
}
