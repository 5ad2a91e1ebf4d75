/*
 * Shows one picture of a message as a button of fixed size, with a placeholder while it loads and
 * a sign of failure when it does not come. useMediaPicture supplies the address and the phase,
 * from which the component derives whether the picture has failed or can be acted on. Copying is
 * reached by the keyboard through useCopyKey and by the desktop application's menu through
 * openMenu, and both run the same copy function. Nothing can be copied or downloaded here before
 * the picture has an address.
 */
import { type MouseEvent, useEffect, useEffectEvent, useState } from 'react';
import { cn } from '../../../core/controls';
import { desktop } from '../../../core/desktop';
import { resolveMediaBlobUrl } from '../../../core/images';
import { toast } from '../../../core/toast';
import { downloadWithSaveDialog } from '../../../core/uploads';
import { copyImageToClipboard } from './copy-image';
import { displayFileName } from './file-name';
import { ShimmerPlaceholder } from './ShimmerPlaceholder';
import { BrokenPicture, StoredPicture } from './StoredPicture';
import { useMediaPicture } from './use-media-picture';

const PATIENCE = { renewals: 2, limit: 10_000 };

const MENU = [
  { label: 'Copy Image', action: 'copy-image' },
  { label: 'Download Image', action: 'download-image' },
];

interface ImageAttachmentProps {
  /** Key or address. */
  src: string;
  alt?: string;
  /** Pixels. */
  width?: number;
  height?: number;
  /** The message is still on its way. */
  loading?: boolean;
  onClick?(): void;
  disableContextMenu?: boolean;
  /** Fills the tile and is cropped, where it is otherwise fitted whole. */
  cover?: boolean;
}

/** One picture of a message. */
export function ImageAttachment({
  src,
  alt = 'Attached image',
  width = 100,
  height = 100,
  loading = false,
  onClick,
  disableContextMenu = false,
  cover = false,
}: ImageAttachmentProps) {
  const picture = useMediaPicture(src, PATIENCE);
  const { url, phase } = picture;
  const hasFailed = phase === 'late' || phase === 'broken';
  // An address is enough; the phase need not be "loaded" yet. Both the copy keys and the desktop
  // menu depend on this.
  const isShown = !loading && !hasFailed && url !== '';
  // The tile may show a small copy.
  const copy = async () =>
    copyImageToClipboard((await resolveMediaBlobUrl(src)) || url, (notice) =>
      toast[notice.type](notice.title, notice.description),
    );
  const watch = useCopyKey(isShown, () => void copy());

  async function openMenu(event: MouseEvent): Promise<void> {
    const bridge = desktop();
    // A disabled menu also keeps the browser's own from opening, but the event still bubbles to
    // the message.
    if (disableContextMenu) event.preventDefault();
    // Where there is no desktop bridge or no usable picture, the event passes untouched and the
    // usual menu can open.
    if (disableContextMenu || !bridge || !isShown) return;
    // This has to happen before the first await, since the browser decides about its own menu as
    // soon as the event has been dispatched.
    event.preventDefault();
    // The message has a menu of its own.
    event.stopPropagation();
    try {
      const answer = await bridge.invoke('contextMenu:showImageMenu', { items: MENU, imageUrl: url });
      // An unsuccessful answer gives false and an answer without a choice gives an empty value;
      // neither matches an action below.
      const action = answer.success && answer.action;
      if (action === 'copy-image') await copy();
      if (action === 'download-image')
        await downloadWithSaveDialog(src, displayFileName(undefined, src) || 'image.jpg');
    } catch (error) {
      console.error('Failed to show context menu:', error);
    }
  }

  return (
    <button
      type="button"
      aria-label={hasFailed ? 'Image failed to load' : isShown ? undefined : 'Loading image'}
      onClick={onClick}
      onContextMenu={openMenu}
      {...watch}
      className={cn(
        'relative grid shrink-0 place-items-center overflow-hidden rounded-md border',
        hasFailed ? 'border-danger-line bg-danger-tint text-danger-ink' : 'border-line bg-ground',
      )}
      style={{ width, height }}
    >
      {hasFailed && <BrokenPicture name={displayFileName(undefined, src)} />}
      {!hasFailed && loading && <ShimmerPlaceholder className="absolute inset-0 rounded-none" />}
      {!hasFailed && !loading && (
        <StoredPicture picture={picture} alt={alt} className={cover ? 'object-cover' : 'object-contain'} />
      )}
    </button>
  );
}

/** The keys that copy belong to the picture under the pointer or with the focus, unless a text is selected. */
function useCopyKey(isShown: boolean, copy: () => void) {
  // Pointer and focus are tracked apart, because one may leave while the other stays: a focused
  // picture still answers to the keys after the pointer has gone.
  const [isPointed, setPointed] = useState(false);
  const [isFocused, setFocused] = useState(false);
  // As an effect event it calls the copy function of the latest render, so the listener below need
  // not be renewed when that changes.
  const press = useEffectEvent((event: KeyboardEvent) => {
    const isCopy = event.key === 'c' && (event.ctrlKey || event.metaKey);
    // With a text selected the event is left alone, and the browser copies the text as usual.
    if (!isCopy || getSelection()?.toString()) return;
    event.preventDefault();
    copy();
  });
  // Pictures that are neither pointed at nor focused have no listener on the document, so one key
  // press does not copy every picture of a chat.
  const listens = isShown && (isPointed || isFocused);
  useEffect(() => {
    if (!listens) return;
    document.addEventListener('keydown', press);
    return () => document.removeEventListener('keydown', press);
  }, [listens]);
  // The caller spreads these onto its button, so they must not share a name with a handler set
  // there.
  return {
    onPointerEnter: () => setPointed(true),
    onPointerLeave: () => setPointed(false),
    onFocus: () => setFocused(true),
    onBlur: () => setFocused(false),
  };
}
