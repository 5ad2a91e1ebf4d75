import { X } from 'lucide-react';
import { AvatarWithFallback } from '../../../../core/images';
import { ViewerButton } from './ViewerFrame';

interface ImageViewerHeaderProps {
  senderName?: string;
  senderAvatar?: string;
  timeLabel?: string;
  fileName?: string;
  onClose(): void;
}

/** Who sent a picture, when, and what it is called. */
export function ImageViewerHeader({
  senderName,
  senderAvatar,
  timeLabel,
  fileName,
  onClose,
}: ImageViewerHeaderProps) {
  const line = [timeLabel, fileName].filter(Boolean).join(' – ');
  return (
    <header className="z-sticky flex h-17 shrink-0 items-center gap-3 pr-4 pl-6">
      {senderName && <AvatarWithFallback src={senderAvatar} name={senderName} size={40} radius={6} />}
      <div className="min-w-0 flex-1">
        {senderName && <p className="truncate text-base font-semibold">{senderName}</p>}
        <p className="truncate text-xs text-white/70" title={line}>
          {line}
        </p>
      </div>
      <ViewerButton label="Close image preview" title="Close" onClick={onClose}>
        <X className="size-4.5" />
      </ViewerButton>
    </header>
  );
}
