import { ALargeSmall, ArrowUp, AtSign, Mic, Plus, Smile } from 'lucide-react';
import { type MouseEvent, type Ref, Suspense, useRef, useState } from 'react';
import { cn, Dots, IconButton, Popover, PopoverContent, PopoverTrigger } from '../../../core/controls';
import { EmojiPicker } from '../../../core/emoji';

/** Pressing a tool leaves the focus in the text. */
const keepFocus = (event: MouseEvent) => event.preventDefault();

function EmojiButton({ onPick }: { onPick(emoji: string): void }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>
        <IconButton label="Open emoji picker" title="Emoji" onMouseDown={keepFocus}>
          <Smile className="size-4" />
        </IconButton>
      </PopoverTrigger>
      <PopoverContent
        side="top"
        align="start"
        alignOffset={-8}
        sideOffset={12}
        // The text takes it: its own with an emoji, and without one that in which somebody was writing.
        onCloseAutoFocus={(event) => event.preventDefault()}
        className="overflow-visible bg-transparent p-0 shadow-none"
      >
        <Suspense>
          <EmojiPicker
            placement="top"
            arrowAlign="start"
            onClose={() => setOpen(false)}
            onEmojiClick={(emoji) => {
              setOpen(false);
              onPick(emoji);
            }}
          />
        </Suspense>
      </PopoverContent>
    </Popover>
  );
}

interface ComposerToolsProps {
  disabled: boolean;
  onFiles(files: Iterable<File>): void;
  /** Left out where the text cannot be formatted. */
  formatting?: { isShown: boolean; onToggle(): void };
  onMention(): void;
  onEmoji(emoji: string): void;
  onRecord(): void;
  /** The secondary button records in a panel of its own, above this one. */
  onRecordBeside(): void;
  recordRef: Ref<HTMLButtonElement>;
}

/** What can be put into a message beside its text. */
export function ComposerTools({
  disabled,
  onFiles,
  formatting,
  onMention,
  onEmoji,
  onRecord,
  onRecordBeside,
  recordRef,
}: ComposerToolsProps) {
  const files = useRef<HTMLInputElement>(null);
  return (
    <>
      <IconButton label="Attach a file" onClick={() => files.current?.click()}>
        <Plus className="size-4.5" />
      </IconButton>
      <input
        ref={files}
        type="file"
        multiple
        hidden
        onChange={({ currentTarget }) => {
          onFiles([...(currentTarget.files ?? [])]);
          // The same file can be chosen again.
          currentTarget.value = '';
        }}
      />
      {formatting && (
        <IconButton
          label={formatting.isShown ? 'Hide formatting' : 'Show formatting'}
          aria-pressed={formatting.isShown}
          disabled={disabled}
          onMouseDown={keepFocus}
          onClick={formatting.onToggle}
          className="aria-pressed:bg-selected aria-pressed:text-ink"
        >
          <ALargeSmall className="size-4.5" />
        </IconButton>
      )}
      <IconButton label="Mention someone" data-offers-people onMouseDown={keepFocus} onClick={onMention}>
        <AtSign className="size-4" />
      </IconButton>
      <EmojiButton onPick={onEmoji} />
      <span className="mx-1.5 h-4 w-px bg-line" />
      <IconButton
        ref={recordRef}
        label="Record voice message"
        disabled={disabled}
        onClick={onRecord}
        onContextMenu={(event) => {
          event.preventDefault();
          onRecordBeside();
        }}
      >
        <Mic className="size-4" />
      </IconButton>
    </>
  );
}

const SEND = 'ml-auto grid size-8 shrink-0 place-items-center rounded-md bg-brand text-white';

interface SendButtonProps {
  label: string;
  title?: string;
  disabled?: boolean;
  isBusy?: boolean;
  onClick(): void;
}

/** Grey until there is something to send. */
export function SendButton({ label, title = label, disabled, isBusy = false, onClick }: SendButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      title={title}
      aria-busy={isBusy}
      disabled={disabled}
      onMouseDown={keepFocus}
      onClick={onClick}
      className={cn(
        SEND,
        'transition-colors hover:bg-brand-pressed disabled:bg-track disabled:text-faint',
        // The second press of a double click would take the caret away. Another title says why nothing can be sent.
        title === label && 'disabled:pointer-events-none',
      )}
    >
      {isBusy ? <Dots className="size-4" /> : <ArrowUp className="size-4.5" />}
    </button>
  );
}
