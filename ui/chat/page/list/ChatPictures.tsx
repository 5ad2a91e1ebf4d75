import { type ChatMessage, isSystemMessage, type TimelineItem } from '../../data/records/message';
import { ImageGallery } from '../../messages/media/viewers';

const hasPicture = (item: TimelineItem): item is ChatMessage =>
  !isSystemMessage(item) && !item.is_deleted && item.imageAttachment !== undefined;

interface ChatPicturesProps {
  messages: readonly TimelineItem[];
  /** The message whose picture is looked at. */
  opened?: string;
  onClose(): void;
}

/** The pictures of a chat, one at a time over the whole window. */
export function ChatPictures({ messages, opened, onClose }: ChatPicturesProps) {
  const pictures = opened ? messages.filter(hasPicture) : [];
  return (
    <ImageGallery
      chatViewerLayout
      images={pictures.map(({ imageAttachment, name, avatar, time }) => ({
        src: imageAttachment?.src ?? '',
        alt: imageAttachment?.alt,
        sender: { senderName: name, senderAvatar: avatar, timeLabel: time },
      }))}
      isOpen={opened !== undefined}
      initialIndex={pictures.findIndex(({ id }) => id === opened)}
      onClose={onClose}
    />
  );
}
