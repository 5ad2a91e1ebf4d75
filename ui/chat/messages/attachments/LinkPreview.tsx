/*
 * Turns a link into a card, in one of several shapes. The address is completed first, then
 * searched for a video id and looked up through the shared metadata cache. While nothing is known
 * a placeholder stands; after that comes either a full card with picture and texts or a compact
 * one with the bare host. A full card with a video id is a button that swaps itself for an
 * embedded player, any other is a link. Unasked links skip the lookup altogether.
 */
import { ExternalLink as ExternalIcon, Globe } from 'lucide-react';
import { useEffect, useState } from 'react';
import { cn, Skeleton } from '../../../core/controls';
import { completeAddress } from '../../../core/text';
import { PlayGlyph } from '../media/video/VideoFrame';
import { ExternalLink, openExternalLink } from '../text/ExternalLink';
import {
  fetchLinkMetadata,
  type LinkMetadata,
  linkPreviewCache,
  linkPreviewSettings,
  youTubeVideoId,
} from './link-metadata';

/** A card that knows nothing after this shows what the address tells; a later answer still completes it. */
const PATIENCE = 7000;

/**
 * The video id is appended as it is, so the slash at the end has to stay.
 */
const PLAYER = 'https://www.youtube-nocookie.com/embed/';

/**
 * Starts from the cache, so an address already looked up shows its card on the first render
 * without a placeholder. Otherwise it asks once per address and merges the answer over what the
 * video id alone tells.
 */
function useLinkMetadata(address: string, videoId: string | undefined) {
  const [found, setFound] = useState<LinkMetadata | undefined>(() => linkPreviewCache.get(address));
  const [isLoading, setLoading] = useState(!found);
  useEffect(() => {
    // An empty answer is cached too, hence has() and not a check of the value: a page known to
    // tell nothing is not asked again.
    if (linkPreviewCache.has(address)) return;
    let isShown = true;
    // The last argument is handed to setLoading, so this ends the loading state after 7000 ms. The
    // request goes on, and its answer is still taken if the card is there.
    const timer = setTimeout(setLoading, PATIENCE, false);
    void fetchLinkMetadata(address).then((metadata) => {
      // An answer for an earlier address, or for a card that is gone, must not reach the state.
      if (!isShown) return;
      setFound(metadata);
      setLoading(false);
    });
    return () => {
      isShown = false;
      clearTimeout(timer);
    };
  }, [address]);
  // The path is joined without a separator, so the setting must end in a slash. Without the
  // setting a video has no picture until its metadata brings one.
  const thumbnails = linkPreviewSettings.videoThumbnailServiceUrl;
  const ofVideo = videoId && {
    siteName: 'YouTube',
    image: thumbnails ? `${thumbnails}vi/${videoId}/hqdefault.jpg` : undefined,
  };
  // What was found wins over the defaults for a video. Sources leave out fields without a text, so
  // an answer with only a title keeps 'YouTube' as the site name.
  return { metadata: { ...ofVideo, ...found } as LinkMetadata, isLoading };
}

function hostOf(address: string): string {
  return URL.canParse(address) ? new URL(address).hostname.replace(/^www\./, '') : '';
}

/** The icon of a site, or nothing where no service gives one. */
function SiteIcon({ host, className }: { host: string; className: string }) {
  // One failed load hides the icon for as long as this component lives; the flag is not tied to
  // the host.
  const [isBroken, setBroken] = useState(false);
  const { faviconServiceUrl } = linkPreviewSettings;
  if (!faviconServiceUrl || !host || isBroken) return null;
  const url = `${faviconServiceUrl}?domain=${encodeURIComponent(host)}&sz=32`;
  return <img src={url} alt="" onError={() => setBroken(true)} className={className} />;
}

interface LinkPreviewProps {
  url: string;
  /** The page is not asked what it is: the card says only where the link leads. */
  isUnasked?: boolean;
  className?: string;
}

/** What a link in a message leads to. */
export function LinkPreview({ isUnasked, ...link }: LinkPreviewProps) {
  // The key remounts the card when the url changes; otherwise the old metadata, broken picture and
  // running player would carry over. The unasked branch never mounts Card, so no lookup starts,
  // and passing isUnasked on keeps the icon service out as well.
  return isUnasked ? <CompactCard {...link} isUnasked /> : <Card key={link.url} {...link} />;
}

function Card({ url, className }: LinkPreviewProps) {
  const address = completeAddress(url);
  const videoId = youTubeVideoId(address);
  const { metadata, isLoading } = useLinkMetadata(address, videoId);
  // Holds the address that failed, not a flag, so a different picture from a later answer still
  // gets its chance.
  const [brokenImage, setBrokenImage] = useState('');
  const [isPlaying, setPlaying] = useState(false);
  const { title, description } = metadata;
  const image = metadata.image === brokenImage ? undefined : metadata.image;

  // Comes before the choice of card, so metadata that arrives late cannot replace a running
  // player; it only changes the title.
  if (isPlaying) return <Player videoId={videoId} title={title} address={address} className={className} />;
  // Texts of mere spaces count as missing, and a site name alone does not make a full card. A
  // video with a thumbnail passes at once, even while loading; if that picture breaks and no text
  // is known, the card falls back to the compact one.
  if (!title?.trim() && !description?.trim() && !image)
    return isLoading ? (
      <Placeholder className={className} />
    ) : (
      <CompactCard url={url} className={className} />
    );

  const host = hostOf(address);
  const classes = cn(
    'group/tile mt-2 block w-full max-w-115 overflow-hidden rounded-lg border border-line text-left transition-colors select-none hover:border-edge',
    className,
  );
  const content = (
    <>
      {image && (
        <span className="relative grid place-items-center border-b border-line">
          <img
            src={image}
            alt=""
            loading="lazy"
            onError={() => setBrokenImage(image)}
            className="max-h-60 w-full object-cover"
          />
          {videoId && (
            <span className="absolute grid size-11 place-items-center rounded-full bg-danger-ink text-white transition-transform group-hover/tile:scale-106">
              <PlayGlyph className="ml-0.5 size-5" />
            </span>
          )}
        </span>
      )}
      <span className="block px-3 py-2.5">
        <span className="flex items-center gap-1.5 text-xs text-faint">
          <SiteIcon host={host} className="size-3.5 rounded-xs" />
          {/* A page may call itself what it likes. */}
          {[metadata.siteName, host || url].filter(Boolean).join(' · ')}
        </span>
        {title?.trim() && (
          <span className="mt-1 line-clamp-2 text-base font-semibold wrap-anywhere text-brand">{title}</span>
        )}
        {description?.trim() && (
          <span className="mt-0.5 line-clamp-2 text-sm wrap-anywhere text-quiet">{description}</span>
        )}
      </span>
    </>
  );
  // A video plays in place, so it must not be a link; its page can still be opened from the bar
  // below the player.
  return videoId ? (
    <button
      type="button"
      className={classes}
      onClick={(event) => {
        event.stopPropagation();
        setPlaying(true);
      }}
    >
      {content}
    </button>
  ) : (
    <ExternalLink href={address} className={classes}>
      {content}
    </ExternalLink>
  );
}

/**
 * Shared by the placeholder and the compact card, so that the frame keeps its width and padding
 * when one gives way to the other.
 */
const COMPACT =
  'mt-2 flex w-full max-w-100 items-center gap-2.5 rounded-lg border border-line p-2 pr-3 select-none';

function Placeholder({ className }: { className?: string }) {
  return (
    <div className={cn(COMPACT, className)}>
      <Skeleton className="size-9 shrink-0" />
      <span className="min-w-0 flex-1 space-y-2">
        <Skeleton className="h-2.5 w-2/5" />
        <Skeleton className="h-2.5 w-4/5" />
      </span>
    </div>
  );
}

/**
 * Needs no metadata: all it shows comes from the url. The globe stands in when no icon service is
 * set or the link is unasked.
 */
function CompactCard({ url, isUnasked, className }: LinkPreviewProps) {
  const address = completeAddress(url);
  const host = hostOf(address);
  return (
    <ExternalLink href={address} className={cn(COMPACT, 'transition-colors hover:border-edge', className)}>
      <span className="grid size-9 shrink-0 place-items-center rounded-md bg-ground text-quiet">
        {linkPreviewSettings.faviconServiceUrl && !isUnasked ? (
          <SiteIcon host={host} className="size-4" />
        ) : (
          <Globe className="size-4" />
        )}
      </span>
      <span className="min-w-0">
        <span className="flex items-center gap-1 text-sm font-medium">
          <span className="truncate">{host || url}</span>
          <ExternalIcon className="size-3 shrink-0 text-faint" />
        </span>
        <span className="block truncate text-xs text-faint">{url}</span>
      </span>
    </ExternalLink>
  );
}

interface PlayerProps {
  /**
   * Goes straight into the frame's address; Card opens the player only from the button it draws
   * when there is an id.
   */
  videoId?: string;
  title?: string;
  address: string;
  className?: string;
}

function Player({ videoId, title, address, className }: PlayerProps) {
  return (
    <div className={cn('mt-2 max-w-115 overflow-hidden rounded-lg border border-line', className)}>
      <iframe
        src={`${PLAYER}${videoId}?autoplay=1&rel=0`}
        title={title || 'YouTube Video'}
        allow="accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture"
        allowFullScreen
        referrerPolicy="strict-origin-when-cross-origin"
        className="aspect-video w-full"
      />
      <div className="flex h-9 items-center gap-2 border-t border-line pr-1 pl-3 text-sm">
        <span className="min-w-0 flex-1 truncate">{title || address}</span>
        <button
          type="button"
          className="inline-flex h-7 items-center gap-1.5 rounded-md px-2.5 font-medium text-quiet transition-colors hover:bg-black/5 hover:text-ink"
          onClick={(event) => {
            event.stopPropagation();
            void openExternalLink(address);
          }}
        >
          <ExternalIcon className="size-3" />
          Open
        </button>
      </div>
    </div>
  );
}
