import {
  type ComponentProps,
  type KeyboardEvent,
  type MouseEvent,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import type { Id } from '../../../../bridge';
import { cn } from '../../../core/controls';
import { desktop } from '../../../core/desktop';
import { type Format, type FormatStates, FormattingToolbar } from '../../../core/rich-text';
import { local } from '../../../core/storage/local';
import { IMAGE_LINK_PATTERN } from '../../../core/uploads';
import { turnPage } from '../../../core/window/turn-page';
import { RichChatInput, type RichInputHandle, type TextChange } from '../rich-input/RichChatInput';
import type { GroupMember } from '../text/people';
import { AttachmentStrip } from './AttachmentStrip';
import {
  attachFile,
  attachFiles,
  followWaiting,
  type Place,
  refusesFiles,
  removeAttachment,
  retryUpload,
} from './attachments';
import { ComposerTools, SendButton } from './ComposerTools';
import {
  changeDraft,
  draftKey,
  isEmptyDraft,
  readDraft,
  useDraft,
  type WaitingFile,
  writeDraft,
} from './drafts';
import { PlainInput } from './PlainInput';
import { pasteImage, pastePlain } from './paste';
import { canSend, DEFAULT_MAX_MESSAGE_LENGTH, hasFailedUpload, isUploading, sendOptions } from './send';
import { useMentions } from './use-mentions';
import { useVoice } from './use-voice';
import type { VoiceHost } from './voice';

export interface ChatInputHandle {
  /** The text that stands in it. */
  readonly value: string;
  /** Adds a file, such as one that was dropped. */
  setAttachment(file: File): void;
  sendMessage(): void;
  focus(): void;
  insertText(text: string): void;
}

/** The host sends what was written. Whatever becomes of it is the host's to tell. */
export interface ChatInputProps extends VoiceHost {
  disabled?: boolean;
  /** Whom the text goes to: a colleague or a group. */
  receiverId?: Id | null;
  groupId?: Id | null;
  /** Who can be mentioned. */
  groupMembers?: readonly GroupMember[];
  /** Told the text at every change. */
  onTypingChange?(text: string): void;
  maxLength?: number;
  onLimitReached?(): void;
  /** No agents are offered. */
  isTaskChat?: boolean;
  /** The message to which the text is a reply. */
  threadParentId?: Id | null;
  placeholder?: string;
  ref?: Ref<ChatInputHandle>;
}

/** Read once: another choice holds for the next window. */
const richInputEnabled = !/^(0|false)$/.test(local.get('rivive_rich_input') ?? '');
const Input = richInputEnabled ? RichChatInput : PlainInput;

/** Of the whole field, a key draws nothing but this. */
function DraftInput({
  draftKey: key,
  ...rest
}: Omit<ComponentProps<typeof Input>, 'value'> & { draftKey: string }) {
  return <Input {...rest} value={useDraft(key, ({ text }) => text)} />;
}

const FORMATTING = 'chat_composer_show_formatting';
const NO_FORMATS = {} as FormatStates;
const NOBODY: readonly GroupMember[] = [];

function Composer({
  place,
  onSendMessage,
  onAddUploadingMessage,
  onRemoveUploadingMessage,
  onVoiceUpload,
  disabled = false,
  groupMembers = NOBODY,
  onTypingChange,
  maxLength = DEFAULT_MAX_MESSAGE_LENGTH,
  onLimitReached,
  isTaskChat = false,
  placeholder = 'Type a message',
  ref,
}: ChatInputProps & { place: Place }) {
  const { key } = place;
  const attachments = useDraft(key, (draft) => draft.attachments);
  const isEmpty = useDraft(key, isEmptyDraft);
  const excess = useDraft(key, ({ text }) => Math.max(0, text.length - maxLength));
  const input = useRef<RichInputHandle>(null);
  const { bridge, textOf } = useMentions(place, groupMembers, isTaskChat);
  const [showsFormatting, setShowsFormatting] = useState(() => local.get(FORMATTING) === '1');
  const [formats, setFormats] = useState(NO_FORMATS);
  const recordButton = useRef<HTMLButtonElement>(null);
  const voice = useVoice({
    place,
    host: { onSendMessage, onAddUploadingMessage, onRemoveUploadingMessage, onVoiceUpload },
    button: recordButton,
    // As soon as the text shows again.
    onEnd: () => setTimeout(() => input.current?.focus()),
  });

  function change({ target: { value } }: TextChange): void {
    if (value.length > maxLength) onLimitReached?.();
    writeDraft(key, value);
    onTypingChange?.(value);
  }

  const waiting = useDraft(key, (draft) => draft.waiting);
  const follow = useEffectEvent((files: readonly WaitingFile[]) => followWaiting(place, files));
  useEffect(() => waiting && follow(waiting), [waiting]);

  const isBusy = voice.isSending || isUploading(attachments);

  function send(): void {
    const draft = readDraft(key);
    if (disabled || isEmptyDraft(draft) || !onSendMessage || !input.current) return;
    if (draft.text.length > maxLength) onLimitReached?.();
    if (!canSend(draft, maxLength)) {
      // It cannot go with its files yet: what is written meanwhile does not run into it.
      if (isUploading(draft.attachments) || hasFailedUpload(draft.attachments)) input.current.goOnBelow();
      return;
    }
    const { text, mentions } = textOf(input.current);
    // The mark of an entry that was only begun is nothing to send, and waits for its words.
    if (!text && draft.attachments.length === 0 && /^(?:-|\d+\.) $/m.test(draft.text)) return;
    changeDraft(key, () => ({ text: '', attachments: [], picked: [] }));
    for (const { previewUrl } of draft.attachments) if (previewUrl) URL.revokeObjectURL(previewUrl);
    if (text || draft.attachments.length > 0) onSendMessage(text, sendOptions(draft.attachments, mentions));
  }

  function press(event: KeyboardEvent): void {
    turnPage(event);
    if (event.key !== 'Enter' || event.shiftKey) return;
    event.preventDefault();
    send();
  }

  function paste(event: ClipboardEvent): void {
    const pasted = event.clipboardData?.getData('text/plain') ?? '';
    if (!IMAGE_LINK_PATTERN.test(pasted.trim()) && readDraft(key).text.length + pasted.length > maxLength)
      onLimitReached?.();
    pasteImage(place, event);
    if (!richInputEnabled && !event.defaultPrevented)
      void pastePlain(place, event, (markdown) => input.current?.insertText(markdown));
  }

  function openMenu(event: MouseEvent): void {
    const menu = desktop()?.contextMenu;
    if (!menu || !input.current) return;
    event.preventDefault();
    const { selectionStart, selectionEnd } = input.current;
    void menu.showInputMenu({ hasSelection: selectionStart !== selectionEnd });
  }

  function toggleFormatting(): void {
    local.set(FORMATTING, showsFormatting ? '0' : '1');
    setShowsFormatting(!showsFormatting);
  }

  useImperativeHandle(ref, () => ({
    get value() {
      return readDraft(key).text;
    },
    setAttachment(file) {
      if (!refusesFiles(key)) void attachFile(place, file, { compress: false });
      input.current?.focus();
    },
    sendMessage: send,
    focus() {
      if (!disabled) input.current?.focus({ preventScroll: true });
    },
    insertText: (text) => input.current?.insertText(text),
  }));

  return (
    <div
      className={cn(
        'rounded-lg border transition-colors [anchor-name:--message] focus-within:border-quiet',
        // A call beside the chat has its place above the field: it would lie on the last message.
        'in-[body:has([data-call-beside])]:mt-14',
        disabled ? 'border-line bg-sunken' : 'border-edge bg-surface',
      )}
    >
      {voice.view}
      {/* The text stays as it is behind the recording. */}
      <div hidden={voice.isInPlace}>
        {richInputEnabled && showsFormatting && (
          <FormattingToolbar
            active={formats}
            disabled={disabled}
            onFormat={(format: Format) => input.current?.applyFormat(format)}
          />
        )}
        <div className="relative">
          <DraftInput
            draftKey={key}
            ref={input}
            aria-label="Message"
            onChange={change}
            onKeyDown={press}
            onPaste={paste}
            onContextMenu={openMenu}
            onActiveStatesChange={setFormats}
            placeholder={placeholder}
            disabled={disabled}
            mentionBridge={key ? bridge : undefined}
            sendOnEnter
            dataAttributes={{
              'data-chat-input': 'true',
              'data-enable-grammarly': 'true',
              // Whose chat it is: every one of these fields has the same name.
              'aria-description': placeholder,
            }}
            className="max-h-90 min-h-13 px-3.5 pt-3 pb-1 xl:text-md"
          />
          {excess > 0 && (
            <span
              title={`${maxLength + excess} / ${maxLength}`}
              className="absolute right-3.5 bottom-1 rounded-sm bg-surface px-1 text-xs font-medium text-danger-ink tabular-nums"
            >
              {-excess}
            </span>
          )}
        </div>
        <AttachmentStrip
          attachments={attachments}
          onRemove={(attachment) => {
            removeAttachment(key, attachment);
            input.current?.focus();
          }}
          onRetry={(attachment) => retryUpload(place, attachment)}
        />
        <div className="flex items-center gap-0.5 p-2">
          <ComposerTools
            disabled={disabled}
            onFiles={(files) => {
              attachFiles(place, files);
              input.current?.focus();
            }}
            formatting={
              richInputEnabled ? { isShown: showsFormatting, onToggle: toggleFormatting } : undefined
            }
            onMention={() => input.current?.insertText('@')}
            onEmoji={(emoji) => input.current?.insertText(emoji)}
            onRecord={voice.record}
            onRecordBeside={voice.recordBeside}
            recordRef={recordButton}
          />
          <SendButton
            label="Send message"
            title={
              (voice.isSending && 'Uploading voice message...') ||
              (isUploading(attachments) && 'Uploading attachments...') ||
              (hasFailedUpload(attachments) && 'Some attachments failed') ||
              undefined
            }
            isBusy={isBusy}
            disabled={!isBusy && (disabled || isEmpty || hasFailedUpload(attachments))}
            // A double click that sends a recording ends here: the text behind it may be half-written.
            onClick={() => !voice.isSending && send()}
          />
        </div>
      </div>
    </div>
  );
}

/** The field in which messages are written, in every chat of the application. Each chat has its own text in it. */
export function ChatInput(props: ChatInputProps) {
  const { receiverId, groupId, threadParentId } = props;
  const key = draftKey(receiverId, groupId, threadParentId);
  return <Composer key={key} place={{ key, receiverId, groupId }} {...props} />;
}
