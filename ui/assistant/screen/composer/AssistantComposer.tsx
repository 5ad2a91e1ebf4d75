/*
 * Draws the message field with its attachments, dictation controls and send button, but holds no
 * draft itself: changes go out through `onWrite` and come back as props. The dictation state
 * decides what is shown. While it is "waiting" or "recording", a status row replaces the textarea;
 * while "transcribing", the textarea is back but read-only; while "dictating", it can be edited as
 * usual. Dictated words leave through `onSay`, and both Enter and the submit button end in `send`,
 * which tells the parent only that there is something to send.
 */
import { ArrowUp, CircleAlert, LoaderCircle, Mic, Plus, Square, X } from 'lucide-react';
import { type ClipboardEvent, type RefObject, useLayoutEffect, useRef } from 'react';
import { Button, IconButton } from '../../../core/controls';
import { pasteWithMarks } from '../../../core/rich-text';
import { pastedFiles } from '../../../core/uploads';
import { turnPage } from '../../../core/window/turn-page';
import { useTypeOn } from '../../../core/window/use-write-on';
import type { ResponseMode } from '../../core/types';
import { AnswerModePicker } from './AnswerModePicker';
import { AttachmentChip, PastedTextChip } from './chips';
import type { AssistantDraft } from './draft';
import { useDictation } from './use-dictation';

/** A longer text that is pasted stands beside the message, not in it. */
const LONG_PASTE = 300;

/**
 * Whole minutes, then seconds padded to two digits: 4 gives "0:04" and 75 gives "1:15".
 */
const formatRecordingTime = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${`${seconds % 60}`.padStart(2, '0')}`;

/**
 * `toSpliced` returns a copy, so the array in the draft, which belongs to the parent, is not
 * changed in place.
 */
const without = <Item,>(items: readonly Item[], index: number): Item[] => items.toSpliced(index, 1);

interface AssistantComposerProps {
  /**
   * Owned by the parent. It is null while a recording runs, since the textarea is not mounted
   * then, so uses of it here allow for that.
   */
  field: RefObject<HTMLTextAreaElement | null>;
  draft: AssistantDraft;
  /**
   * Gets only the fields that change. The callers here rely on the others being kept: removing a
   * file, for instance, passes `files` alone.
   */
  onWrite(changes: Partial<AssistantDraft>): void;
  /** Told what was dictated, also when the field is gone by then. */
  onSay(words: string): void;
  mode: ResponseMode;
  onChooseMode(mode: ResponseMode): void;
  /** While an answer is being written. A message can be sent all the same. */
  isRunning: boolean;
  /**
   * Shown while the field is empty, unless the dictation state has a hint of its own.
   */
  placeholder: string;
  /**
   * Passes no text, as the parent already holds the draft. It is called only when there is
   * something to send and nothing is being transcribed.
   */
  onSend(): void;
}

export function AssistantComposer({
  field,
  draft,
  onWrite,
  onSay,
  mode,
  onChooseMode,
  isRunning,
  placeholder,
  onSend,
}: AssistantComposerProps) {
  const { text, pasted, files } = draft;
  const picker = useRef<HTMLInputElement>(null);
  // Adds behind the files already there, for pasted and picked files alike. The same file may
  // stand in the list twice.
  const addFiles = (added: readonly File[]) => onWrite({ files: [...files, ...added] });
  /** Once it shows again. */
  const writeOn = () => requestAnimationFrame(() => field.current?.focus());
  // Gets live phrases as well as whole transcripts. Blank ones stop here, so silence neither
  // reaches the parent nor moves the focus.
  const dictation = useDictation((said) => {
    const words = said.trim();
    if (!words) return;
    onSay(words);
    writeOn();
  });
  const { state, seconds, secondsLeft } = dictation;
  // Waiting for the microphone counts as recording, so the field makes way at the press and the
  // layout doesn't change again when the recording begins.
  const isRecording = state === 'recording' || state === 'waiting';
  const isTranscribing = state === 'transcribing';
  const isDictating = state === 'dictating';
  // The button that ended the recording is gone. What is typed until its words are there follows them.
  useLayoutEffect(() => {
    // React sets the ref of the newly mounted textarea before layout effects run, so the field has
    // the focus before the next paint and the first key pressed is not lost.
    if (isTranscribing) field.current?.focus();
  }, [isTranscribing, field]);
  useTypeOn(isTranscribing);
  // States without an entry, such as "idle", give undefined, and the field falls back to
  // `placeholder`.
  const hint = { transcribing: 'Transcribing…', dictating: 'Listening… speak now' }[state as string];
  // Spaces alone are no message, but one pasted text or one file is enough without any words.
  const isEmpty = !text.trim() && pasted.length === 0 && files.length === 0;
  const send = () => {
    // Ends live dictation even when there is nothing to send. Phrases that were final are already
    // in the draft; the one still being recognised is dropped, so it can't turn up in the next
    // message.
    if (isDictating) void dictation.discard();
    // Checked here too, because Enter in the field calls `send` directly and doesn't pass through
    // the disabled button.
    if (!isEmpty && !isTranscribing) onSend();
  };

  // Files win over text when the clipboard holds both. Text of exactly 300 characters still goes
  // into the field through `pasteWithMarks`; with 301 it becomes a chip.
  function paste(event: ClipboardEvent): void {
    const copied = pastedFiles(event.clipboardData);
    const content = event.clipboardData.getData('text/plain');
    if (copied.length === 0 && content.length <= LONG_PASTE) {
      pasteWithMarks(event);
      return;
    }
    // Without this the browser would also insert the long text into the field, and it would stand
    // there twice.
    event.preventDefault();
    if (copied.length > 0) addFiles(copied);
    else onWrite({ pasted: [...pasted, content] });
  }

  return (
    <div data-gpt-composer>
      {dictation.error && (
        <p className="mb-2 flex items-center gap-1.5 text-sm text-danger-ink" role="alert">
          <CircleAlert className="size-3.5 shrink-0" />
          {dictation.error}
          {dictation.retry && (
            <Button size="sm" variant="quiet" onClick={dictation.retry}>
              Try again
            </Button>
          )}
        </p>
      )}
      <form
        onSubmit={(event) => {
          // Keeps the browser from submitting the form itself, which would load the page anew.
          event.preventDefault();
          send();
        }}
        className="relative rounded-lg border border-edge bg-surface transition-colors focus-within:border-quiet"
      >
        {pasted.length + files.length > 0 && (
          <ul
            aria-label="Attached"
            className="scroll-bare flex max-h-52 flex-wrap gap-2.5 px-3.5 pt-3.5 pb-0.5"
          >
            {pasted.map((content, index) => (
              <PastedTextChip
                // biome-ignore lint/suspicious/noArrayIndexKey: the same text may be pasted twice
                key={index}
                text={content}
                onRemove={() => onWrite({ pasted: without(pasted, index) })}
              />
            ))}
            {files.map((file, index) => (
              <AttachmentChip
                // biome-ignore lint/suspicious/noArrayIndexKey: the same file may be added twice
                key={`${file.name}-${index}`}
                file={file}
                onRemove={() => onWrite({ files: without(files, index) })}
              />
            ))}
          </ul>
        )}
        {isRecording ? (
          <div role="status" className="flex h-8.5 items-end gap-2.5 px-3.5 text-base xl:text-md">
            <span className="relative mb-1.75 size-2 rounded-full bg-danger">
              <span className="absolute inset-0 animate-ring rounded-full bg-danger" />
            </span>
            {state === 'waiting' ? (
              <span className="text-quiet">Waiting for microphone…</span>
            ) : (
              <>
                {/* Nobody wants to have each second read out, least of all into the microphone. */}
                <span className="tabular-nums" aria-hidden>
                  {formatRecordingTime(seconds)}
                </span>
                <span className="text-quiet">
                  Listening…{secondsLeft !== undefined && <span aria-hidden> {secondsLeft}s left</span>}
                </span>
              </>
            )}
          </div>
        ) : (
          <textarea
            ref={field}
            rows={1}
            aria-label="Message"
            value={text}
            readOnly={isTranscribing}
            placeholder={hint ?? placeholder}
            onChange={(event) => onWrite({ text: event.currentTarget.value })}
            onPaste={paste}
            onKeyDown={(event) => {
              turnPage(event);
              // Shift+Enter is left to the browser, which starts a new line.
              if (event.key !== 'Enter' || event.shiftKey) return;
              // Otherwise Enter would also put a line break into the field.
              event.preventDefault();
              send();
            }}
            className="scroll-y field-sizing-content block max-h-96 w-full resize-none px-3.5 pt-3 text-base outline-none xl:text-md"
          />
        )}
        {dictation.interimText && <p className="px-3.5 text-sm text-faint italic">{dictation.interimText}</p>}
        <div className="flex items-center gap-0.5 p-2">
          {isRecording || isDictating ? (
            <IconButton
              label={isDictating ? 'Stop dictating' : 'Discard recording'}
              onClick={() => {
                // One button for two cases: `discard` throws away the live phrase where the
                // browser is listening, else the recording. After a recording the textarea has yet
                // to be mounted, which is why `writeOn` waits for a frame before it sets the
                // focus.
                void dictation.discard();
                writeOn();
              }}
            >
              <X className="size-4.5" />
            </IconButton>
          ) : (
            <IconButton label="Attach a file" onClick={() => picker.current?.click()}>
              <Plus className="size-4.5" />
            </IconButton>
          )}
          <input
            ref={picker}
            type="file"
            multiple
            hidden
            onChange={({ currentTarget }) => {
              // Spread into an array first: the input's own list is emptied when its value is
              // cleared below.
              addFiles([...(currentTarget.files ?? [])]);
              // The same file can be chosen again.
              currentTarget.value = '';
            }}
          />
          {isDictating && (
            <span role="status" className="flex items-center gap-2 px-1.5 text-sm text-quiet">
              <span className="size-2 rounded-full bg-danger" />
              Listening…
            </span>
          )}
          {isTranscribing && (
            <span role="status" className="flex items-center gap-2 px-1.5 text-sm text-quiet">
              <LoaderCircle className="size-4 animate-spin" />
              Transcribing…
            </span>
          )}
          <span className="flex-1" />
          {!isRecording && !isDictating && <AnswerModePicker mode={mode} onChange={onChooseMode} />}
          {isDictating && (
            <IconButton
              label="Finish dictating"
              aria-pressed
              onClick={() => {
                // Unlike `discard`, this lets the phrase spoken last still arrive.
                void dictation.finish();
                writeOn();
              }}
              className="bg-black/5 text-ink"
            >
              <Mic className="size-4" />
            </IconButton>
          )}
          {state === 'idle' && !isRunning && (
            <IconButton label="Dictate a message" onClick={dictation.record}>
              <Mic className="size-4" />
            </IconButton>
          )}
          {isRecording ? (
            <button
              // It takes the keyboard as soon as it can be pressed.
              key={state}
              type="button"
              aria-label="Stop recording and transcribe"
              title="Stop recording and transcribe"
              disabled={state === 'waiting'}
              // biome-ignore lint/a11y/noAutofocus: the button that began the recording is gone
              autoFocus
              onClick={() => void dictation.finish()}
              className={SEND}
            >
              <Square className="size-3.5 fill-current" />
            </button>
          ) : (
            <button
              type="submit"
              aria-label="Send message"
              title="Send message"
              disabled={isEmpty || isTranscribing}
              className={SEND}
            >
              <ArrowUp className="size-4.5" />
            </button>
          )}
        </div>
      </form>
    </div>
  );
}

/**
 * Shared by the stop and send buttons, which take each other's place. It may stand below the
 * component because it is read only on rendering, after the module has been evaluated.
 */
const SEND =
  'ml-1 grid size-8 shrink-0 place-items-center rounded-md bg-brand text-white transition-colors hover:bg-brand-pressed disabled:pointer-events-none disabled:bg-track disabled:text-faint';
