import { ChevronDown, Download } from 'lucide-react';
import { useEffect, useMemo, useRef, useState } from 'react';
import { cn, FileTypeIcon, IconButton, Skeleton } from '../../../core/controls';
import { useImageUrl } from '../../../core/images';
import { useOnlineStatus } from '../../../core/network';
import { glide } from '../../../core/theme/motion';
import { downloadWithSaveDialog, fetchStoredFile } from '../../../core/uploads';
import { beginningOf, countLines, renderTextFile } from './text-preview';

const LINES_OF_SKELETON = ['w-[95%]', 'w-[85%]', 'w-[90%]'];

interface TextFilePreviewProps {
  /** Key or address. */
  fileUrl: string;
  fileName: string;
  /** By which it is formatted; its extension, unless given. */
  fileType?: string;
  maxInitialLines?: number;
}

/** Nobody has sent for the whole of a file by opening its chat, and its sender decides how large it is. */
const MOST_BYTES = 5_000_000;

/**
 * The text of a file, or the beginning of a large one; nothing while it loads, null when it cannot be had, until there is a
 * network again.
 */
function useTextOf(url: string): { text?: string | null; isCut?: boolean } {
  const [loaded, setLoaded] = useState<{ url: string; text: string | null; isCut?: boolean }>();
  const isOnline = useOnlineStatus();
  const isThere = loaded?.url === url && loaded.text !== null;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a network that comes back is worth another try
  useEffect(() => {
    if (!url || isThere) return;
    let isShown = true;
    const take = (text: string | null, isCut?: boolean) => isShown && setLoaded({ url, text, isCut });
    fetchStoredFile(url, MOST_BYTES)
      .then(async (file) => take(await file.text(), file.size === MOST_BYTES))
      .catch((error) => {
        console.error('❌ [TextFilePreview] Failed to load text file:', error);
        take(null);
      });
    return () => {
      isShown = false;
    };
  }, [url, isThere, isOnline]);
  return loaded?.url === url ? loaded : {};
}

/** The first lines of a text file, and the others at the reader's wish. */
export function TextFilePreview({
  fileUrl,
  fileName,
  fileType = fileName.split('.').at(-1) || 'txt',
  maxInitialLines = 10,
}: TextFilePreviewProps) {
  const url = useImageUrl(fileUrl);
  const { text, isCut } = useTextOf(url);
  const [isExpanded, setExpanded] = useState(false);
  const frame = useRef<HTMLElement>(null);

  useEffect(() => {
    if (!isExpanded) return;
    const timer = setTimeout(
      () => frame.current?.scrollIntoView({ behavior: glide(), block: 'nearest' }),
      50,
    );
    return () => clearTimeout(timer);
  }, [isExpanded]);

  const lines = useMemo(() => countLines(text ?? ''), [text]);
  const first = beginningOf(text ?? '', maxInitialLines);
  const isLong = first.length < (text ?? '').length;
  const shown = isExpanded ? beginningOf(text ?? '') : first;
  return (
    <figure ref={frame} className="mt-1.5 w-115 max-w-full overflow-hidden rounded-lg border border-line">
      <figcaption className="flex h-9 items-center gap-2 border-b border-line bg-sunken pr-1 pl-2.5 text-xs">
        <FileTypeIcon type={fileType} width={16} height={16} />
        <span className="min-w-0 truncate font-medium" title={fileName}>
          {fileName}
        </span>
        <span className="rounded-sm bg-track px-1 text-2xs text-quiet uppercase">{fileType}</span>
        <span className="flex-1 truncate text-right text-faint">
          {text === undefined && 'Loading...'}
          {text === null && 'Failed to load preview'}
          {text != null && `${countLines(shown)} of ${lines}${isCut ? '+' : ''} lines`}
        </span>
        <IconButton
          size="sm"
          label="Download file"
          disabled={!url}
          onClick={(event) => {
            event.stopPropagation();
            void downloadWithSaveDialog(fileUrl, fileName);
          }}
        >
          <Download className="size-3.5" />
        </IconButton>
      </figcaption>
      {text === undefined && (
        <div className="h-45 space-y-2.5 px-3 py-3">
          {Array.from({ length: 8 }, (_, line) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: lines without a text are all alike
            <Skeleton key={line} className={cn('h-2.5', LINES_OF_SKELETON[line % 3])} />
          ))}
        </div>
      )}
      {text != null && (
        <div
          className={cn('scroll-y px-3 py-2.5 text-sm wrap-anywhere', isExpanded ? 'max-h-100' : 'max-h-45')}
        >
          {renderTextFile(shown, fileType)}
        </div>
      )}
      {isLong && (
        <button
          type="button"
          aria-expanded={isExpanded}
          className="ring-inside flex h-8 w-full items-center justify-center gap-1 border-t border-line text-xs font-medium text-quiet transition-colors hover:bg-hover hover:text-ink"
          onClick={(event) => {
            event.stopPropagation();
            setExpanded(!isExpanded);
          }}
        >
          {isExpanded ? 'Show less' : 'Show more'}
          <ChevronDown className={cn('size-3 transition-transform', isExpanded && 'rotate-180')} />
        </button>
      )}
    </figure>
  );
}
