/*
 * Builds the list of entries for a message's menu from the message, its digested content and the
 * actions of the row that shows it. Each entry stands behind its own conditions, and those that
 * fail are filtered out at the end, so the order of the array is the order of the result. Handlers
 * on the message decide whether many entries exist; some entries call them directly, while others
 * go through the row's actions.
 */
import {
  Captions,
  Copy,
  Download,
  Film,
  Forward,
  Image,
  Link,
  MessageSquareReply,
  Pencil,
  Pin,
  PinOff,
  SmilePlus,
  Trash2,
} from 'lucide-react';
import { copyText } from '../../../core/controls';
import { resolveMediaBlobUrl } from '../../../core/images';
import { withMentionNames } from '../../../core/text/mentions';
import { contentsOf } from '../../data/records/files';
import { copyImageToClipboard } from '../media/copy-image';
import { looksLikeMarkdown, messageToHtml } from '../text/markdown';
import { type MentionContext, personOf } from '../text/people';
import type { MenuEntry } from './ActionsMenu';
import { allWords, type MessageContent } from './content';
import { messageLink } from './links';
import type { Notice } from './notice';
import { saveAttachments } from './save-attachments';
import type { MessageItemProps } from './types';

/** A message as plain text, with the names of those whom it mentions. */
export function copiedText(text: string, { groupMembers = [], mentions = [] }: MentionContext): string {
  // Ids are compared as strings. An employee listed in the mentions is handed to personOf along
  // with the group, so that somebody outside the group can be considered too.
  return withMentionNames(text, (id) => {
    const listed = mentions.find(({ employee }) => String(employee?.id) === id)?.employee;
    return personOf(id, groupMembers, listed)?.name;
  });
}

const icon = (Icon: typeof Copy) => <Icon className="size-4" />;

/**
 * What the row does itself. The work of copying and saving is started here and reports back
 * through notify.
 */
export interface MenuActions {
  notify(notice: Notice): void;
  openPicker(anchor: Element): void;
  edit(): void;
  remove(): void;
  transcribe(): void;
  /**
   * While true, the transcript entry stays in the menu but is disabled and says so in its label.
   */
  isTranscribing: boolean;
}

/** What the menu of a message offers. */
export function menuEntries(
  message: MessageItemProps,
  content: MessageContent,
  actions: MenuActions,
): MenuEntry[] {
  const {
    message: text = '',
    voiceNote,
    imageAttachment,
    videoAttachment,
    isThreadMessage,
    isPinnedByMe,
  } = message;
  const { hasImage, hasPlayableVideo, hasWords, pictures } = content;
  // Includes the words of a forwarded original, whereas the link below is sought in the message's
  // own text only.
  const words = allWords(message);
  // The label and the handler both follow isPinnedByMe, so a message pinned by somebody else still
  // offers "Pin". If the handler needed is missing, there is no entry.
  const pin = isPinnedByMe ? message.onUnpin : message.onPin;
  const link = voiceNote ? undefined : messageLink(text);
  // The single image attachment counts only when the attachments hold no picture. With two or more
  // pictures this is the first of them, but the copy entry below then drops out.
  const [picture] =
    imageAttachment && pictures.length === 0 ? [imageAttachment.src] : pictures.map((one) => one.file_url);
  const files = contentsOf(message);
  const named = (text: string) =>
    copiedText(text, { groupMembers: message.groupMembers, mentions: message.mentions_data });

  // The final filter removes only false and undefined, so a condition placed first must not yield
  // an empty string, zero or null.
  const entries: (MenuEntry | false | undefined)[] = [
    hasWords &&
      !hasImage &&
      !hasPlayableVideo && {
        action: 'copy-text',
        label: 'Copy',
        icon: icon(Copy),
        // The HTML is passed as a function and is built only when asked for. Mentions are replaced
        // after the conversion, so names are not read as Markdown.
        onSelect: () =>
          copyText(named(words), looksLikeMarkdown(words) ? () => named(messageToHtml(words)) : undefined),
      },
    link !== undefined && {
      action: 'copy-link',
      label: 'Copy link',
      icon: icon(Link),
      onSelect: () => copyText(link),
    },
    picture !== undefined &&
      !voiceNote &&
      pictures.length < 2 && {
        action: 'copy-image',
        label: 'Copy Image',
        icon: icon(Image),
        // The address is resolved when the entry is chosen, not when the menu is built.
        onSelect: () => void copyImageToClipboard(resolveMediaBlobUrl(picture), actions.notify),
      },
    hasPlayableVideo &&
      videoAttachment !== undefined &&
      !voiceNote &&
      !message.attachments?.length && {
        action: 'download-video',
        label: 'Download Video',
        icon: icon(Film),
        // A playable video among the attachments has no entry here; the general download entry
        // below covers it.
        onSelect: () => void saveAttachments(files, actions.notify),
      },
    message.onReact && {
      action: 'add-reaction',
      label: 'Add reaction',
      icon: icon(SmilePlus),
      isInBar: true,
      onSelect: actions.openPicker,
    },
    !isThreadMessage &&
      pin !== undefined && {
        action: 'pin',
        label: isPinnedByMe ? 'Unpin' : 'Pin',
        icon: icon(isPinnedByMe ? PinOff : Pin),
        onSelect: () => void pin(),
      },
    message.onForward && {
      action: 'forward',
      label: 'Forward',
      icon: icon(Forward),
      isInBar: true,
      onSelect: message.onForward,
    },
    !isThreadMessage &&
      message.onReplyInThread && {
        action: 'reply-in-thread',
        label: 'Reply in thread',
        icon: icon(MessageSquareReply),
        isInBar: true,
        onSelect: message.onReplyInThread,
      },
    voiceNote && {
      action: 'transcribe',
      label: actions.isTranscribing ? 'Transcribing...' : 'View transcript',
      icon: icon(Captions),
      isDisabled: actions.isTranscribing,
      onSelect: () => void actions.transcribe(),
    },
    message.isOwnMessage &&
      message.onEdit !== undefined &&
      !voiceNote &&
      // Readers see the original there: a change of the copy would be shown to nobody.
      !message.forwardedFrom?.originalMessage &&
      text.trim() !== '' && { label: 'Edit', icon: icon(Pencil), onSelect: actions.edit },
    (content.attachments.length > 0 ||
      hasImage ||
      Boolean(message.fileAttachment?.fileUrl) ||
      voiceNote !== undefined) && {
      action: 'download-all',
      label: files.length > 1 ? `Download All (${files.length})` : 'Download',
      icon: icon(Download),
      // One file gives "Download", three give "Download All (3)". The label counts the same list
      // that is saved.
      onSelect: () => void saveAttachments(files, actions.notify),
    },
    message.isOwnMessage &&
      message.onDelete !== undefined && {
        label: 'Delete',
        icon: icon(Trash2),
        isDangerous: true,
        // onDelete only decides whether the entry exists; the row's own remove is what runs.
        onSelect: () => void actions.remove(),
      },
  ];
  return entries.filter((entry) => entry !== false && entry !== undefined);
}
