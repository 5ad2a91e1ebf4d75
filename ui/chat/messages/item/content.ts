import type { MessageAttachment, VoiceNote } from '../../data/records';
import { isVoiceName } from '../../data/records/file-names';
import { isLegacyVideoFile } from '../attachments/file-kinds';
import { isByAssistant } from '../text/agents';
import type { MessageItemProps } from './types';

const VOICE_CAPTION =
  /^(?:\d{1,2}:\d\d(?::\d\d)?|\d+(?:\.\d+)?\s*s(?:ecs?|econds?)?|(?:🎤\s*)?(?:voice note|(?:voice|audio)(?: message)?))$/iu;

/** Whether a text says no more than that there is a voice note, or how long it is. */
export const isVoiceCaptionText = (text: string): boolean => VOICE_CAPTION.test(text.trim());

/** In seconds, as "1:05" or "65 s" say it. */
const lengthIn = (text: string): number =>
  text.split(':').reduce((length, part) => length * 60 + Number.parseFloat(part), 0);

/** "9:30" beside a recording of 12 seconds is when somebody comes. */
const isOtherLength = (text: string, { durationSeconds = Number.NaN }: VoiceNote): boolean =>
  Math.abs(lengthIn(text) - durationSeconds) > 1;

const isVoiceAttachment = ({ type, file_name, file_url }: MessageAttachment): boolean =>
  /^(voice|audio)$/i.test(type) || isVoiceName(file_name) || /\.(m4a|webm|ogg|opus)(\?|$)/i.test(file_url);

const isPlayable = (attachment: MessageAttachment): boolean =>
  attachment.type === 'video' && !isLegacyVideoFile(attachment.file_name || attachment.file_url);

type Words = Pick<MessageItemProps, 'message' | 'isForwarded' | 'forwardedCaption' | 'forwardedFrom'>;

/** Some forwarded messages hold the text that was passed on, others what was written with it. */
const isQuoted = ({ message = '', isForwarded, forwardedCaption, forwardedFrom }: Words): boolean =>
  isForwarded === true &&
  Boolean(forwardedFrom?.originalMessage || forwardedCaption?.trim() === message.trim());

/** All words of a message as they are seen in it: of one that was passed on, what was written with it as well. */
export const allWords = (words: Words): string =>
  [words.forwardedCaption, words.forwardedFrom?.originalMessage, isQuoted(words) ? '' : words.message]
    .filter((text) => text?.trim())
    .join('\n');

/** What a message holds, and so what it shows and offers. */
export function contentOf(props: MessageItemProps) {
  const { message = '', voiceNote, imageAttachment, videoAttachment, fileAttachment } = props;
  const given = props.attachments ?? [];
  // The player shows the recording already.
  const attachments = voiceNote ? given.filter((attachment) => !isVoiceAttachment(attachment)) : given;
  const pictures = attachments.filter(({ type }) => type === 'image');
  const video = videoAttachment && !isLegacyVideoFile(videoAttachment.fileName || videoAttachment.src);
  const isCaption = voiceNote && isVoiceCaptionText(message) && !isOtherLength(message, voiceNote);
  const hasWords = message.trim() !== '' && !isCaption;
  return {
    attachments,
    pictures,
    hasWords,
    showsText: hasWords && !isQuoted(props),
    hasImage: imageAttachment !== undefined || pictures.length > 0,
    hasPlayableVideo: video === true || attachments.some(isPlayable),
    /**
     * For a card the address is opened unasked, and anyone who wrote what the assistant has read may have led it to name one.
     * Its cards only say where their links lead.
     */
    opensLinks: !isByAssistant(message),
    /** Pictures, videos and files leave no room for the cards of links. */
    showsLinks:
      hasWords &&
      !imageAttachment &&
      !videoAttachment &&
      !fileAttachment &&
      !attachments.some(({ type }) => /^(image|video|file)$/.test(type)),
  };
}

export type MessageContent = ReturnType<typeof contentOf>;
