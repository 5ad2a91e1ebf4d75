/*
 * Draws one message of a conversation, as a question of the employee or as a reply. A question
 * switches between its text and a form, whose draft is kept under a name made from the message id,
 * so an edit that was left opens again. A sent edit first asks mayEdit and then goes out through
 * onEdit. A reply shows its thought, its tool steps and its text, and gets its actions once
 * streaming has ended. The messages belong to the parent: votes, retries, decisions and edits are
 * reported to it and come back as a new message prop.
 */
import { Check, Copy, FileText, Image, Pencil, RotateCw, ThumbsDown, ThumbsUp } from 'lucide-react';
import { type ComponentProps, memo, type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { answerToHtml, MarkdownMessage } from '../../../chat';
import { PartErrorBoundary } from '../../../core/boundaries';
import { Button, cn, IconButton, useCopy } from '../../../core/controls';
import { leaveForm } from '../../../core/controls/leave-form';
import { pasteWithMarks } from '../../../core/rich-text';
import { isKept } from '../../../core/session/kept';
import { useKeptForm } from '../../../core/session/use-kept-form';
import { isWrittenLast } from '../../../core/window/go-on';
import type { AssistantAttachment, AssistantMessage } from '../../core/types';
import { type Edit, editName } from '../composer/edits';
import { ThinkingDisclosure } from '../run/ThinkingDisclosure';
import { ToolSteps } from '../run/ToolSteps';

/** A shorter thought is not worth a line. */
const WORTH_TELLING_MS = 1500;
const COPIED_MS = 1600;

const ICONS = { image: Image, pdf: FileText, text: FileText };

function MessageAttachmentChips({ attachments }: { attachments: readonly AssistantAttachment[] }) {
  return (
    <div className="mb-1.5 flex flex-wrap items-end justify-end gap-1.5">
      {attachments.map(({ id, name, kind, dataUrl }) => {
        // An image without its data falls through to the chip with an icon and its name, like the
        // other kinds.
        if (kind === 'image' && dataUrl)
          return (
            <img
              key={id}
              src={dataUrl}
              alt={name}
              title={name}
              className="h-24 max-w-45 rounded-lg border border-line object-cover"
            />
          );
        const Icon = ICONS[kind];
        return (
          <span
            key={id}
            title={name}
            className="flex h-8 max-w-55 items-center gap-2 rounded-md border border-line px-2.5 text-sm"
          >
            <Icon className={cn('size-4 shrink-0', kind === 'pdf' ? 'text-danger' : 'text-faint')} />
            <span className="truncate">{name}</span>
          </span>
        );
      })}
    </div>
  );
}

/**
 * The size stands before the spread and can be replaced by a caller; the class name stands after
 * it and cannot.
 */
const Action = (props: ComponentProps<typeof IconButton>) => (
  <IconButton
    size="sm"
    {...props}
    className="aria-pressed:bg-black/5 aria-pressed:text-ink [&>svg]:size-3.5"
  />
);

/**
 * A reply passes toHtml, so its Markdown is copied as formatted text as well as with its marks. A
 * question is shown as it was typed and passes none.
 */
function CopyAction({ text, toHtml }: { text: string; toHtml?: typeof answerToHtml }) {
  const { isCopied, copy } = useCopy(text, COPIED_MS, toHtml);
  return (
    <Action label={isCopied ? 'Copied' : 'Copy'} onClick={copy}>
      {isCopied ? <Check className="pop" /> : <Copy />}
    </Action>
  );
}

interface EditFormProps {
  id: string;
  text: string;
  onCancel(): void;
  maySend(): Promise<boolean>;
  onSend(text: string): void;
}

/**
 * An emptied field counts as written too, since the test is for undefined and not for an empty
 * string.
 */
const isWritten = ({ written }: Edit): boolean => written !== undefined;

function EditForm({ id, text, onCancel, maySend, onSend }: EditFormProps) {
  const { form, change, forget } = useKeptForm<Edit>(editName(id), () => ({}), isWritten);
  // The original text fills in only while nothing has been written. Once the employee clears the
  // field, written is an empty string and the field stays empty.
  const { written = text } = form;
  const trimmed = written.trim();
  const field = useRef<HTMLTextAreaElement>(null);
  // One that was left may come while the employee writes a new message already.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it has just opened
  useLayoutEffect(() => {
    // A fresh edit has nothing written yet and takes focus at once; a restored one takes it only
    // if isWrittenLast agrees.
    if (form.written === undefined || isWrittenLast(field.current)) field.current?.focus();
  }, []);

  // The draft has to go along with the form, because UserMessage opens the form on mounting
  // whenever a draft is kept.
  function cancel(): void {
    forget();
    onCancel();
  }
  return (
    <form
      className="mb-3 w-full rounded-lg border border-edge transition-colors focus-within:border-quiet"
      onSubmit={async (event) => {
        // Has to come before the await: by the time that is over the browser would have submitted
        // the form itself.
        event.preventDefault();
        // A refusal leaves the form and its draft as they are. The check for empty text is needed
        // beside the disabled button, since Enter submits without pressing it.
        if (!trimmed || !(await maySend())) return;
        forget();
        onSend(trimmed);
      }}
    >
      <textarea
        ref={field}
        aria-label="Edit message"
        data-chat-input="edit"
        rows={Math.min(12, Math.max(2, text.split('\n').length))}
        value={written}
        onChange={(event) => change({ written: event.currentTarget.value })}
        onPaste={pasteWithMarks}
        onKeyDown={(event) => {
          if (event.key === 'Escape') {
            // Keeps this Escape from handlers further up, which could close something around the
            // message.
            event.stopPropagation();
            // Both texts are compared trimmed, so a space added at the end does not count as a
            // change.
            void leaveForm(trimmed !== text.trim(), cancel);
          }
          // Shift with Enter is left to the textarea, which begins a new line.
          if (event.key !== 'Enter' || event.shiftKey) return;
          event.preventDefault();
          // Unlike submit, requestSubmit fires the submit event, so the checks in onSubmit hold
          // for the key as well.
          event.currentTarget.form?.requestSubmit();
        }}
        className="scroll-y block w-full resize-none px-3.5 pt-3 text-base outline-none xl:text-md"
      />
      <div className="flex justify-end gap-2 p-2">
        <Button variant="outline" onClick={cancel}>
          Cancel
        </Button>
        <Button type="submit" disabled={!trimmed}>
          Send
        </Button>
      </div>
    </form>
  );
}

/** So much of a message shows until the employee asks for all of it. */
const SHORT_LINES = 15;
/**
 * Catches texts of few but long lines, which the limit on lines would let through whole.
 */
const SHORT_LENGTH = 1500;

function WrittenText({ text }: { text: string }) {
  const [isWhole, setWhole] = useState(false);
  // Twenty lines of ten characters are cut to fifteen, or 164 characters with the line breaks; one
  // line of 2000 characters is cut to 1500.
  const beginning = text.split('\n', SHORT_LINES).join('\n').slice(0, SHORT_LENGTH);
  // The cut takes away from the end alone, so a shorter beginning means that something is hidden.
  // A text within both limits gets no button.
  const isLong = beginning.length < text.length;
  return (
    <div className="max-w-4/5 rounded-xl bg-late px-3.5 py-2 text-base text-white xl:text-md">
      <p className="whitespace-pre-wrap wrap-anywhere">{isWhole ? text : beginning}</p>
      {isLong && (
        <button
          type="button"
          aria-expanded={isWhole}
          onClick={() => setWhole(!isWhole)}
          className="mt-1 rounded-sm text-sm font-medium underline underline-offset-3"
        >
          {isWhole ? 'Show less' : 'Show all'}
        </button>
      )}
    </div>
  );
}

interface AssistantMessageViewProps {
  message: AssistantMessage;
  onRetry(messageId: string): void;
  /** Asked before an edit is sent. */
  mayEdit(messageId: string): Promise<boolean>;
  /**
   * Called with trimmed text that is not empty, after mayEdit has answered true.
   */
  onEdit(messageId: string, text: string): void;
  onDecision(stepId: string, isApproved: boolean): void;
  onUndo(stepId: string): void;
  onVote(messageId: string, vote: 'up' | 'down'): void;
}

/**
 * The state isEditing is undefined until the form has been open, and false once it was closed. A
 * missing draft is turned into undefined for that reason: with false, the Edit button of each
 * question would reach for focus when a conversation is drawn.
 */
function UserMessage({ message, mayEdit, onEdit }: AssistantMessageViewProps) {
  const { id, content, attachments = [] } = message;
  // An edit that was left goes on.
  const [isEditing, setEditing] = useState<boolean | undefined>(() => isKept(editName(id)) || undefined);
  if (isEditing)
    return (
      <EditForm
        id={id}
        text={content}
        onCancel={() => setEditing(false)}
        maySend={() => mayEdit(id)}
        onSend={(text) => {
          setEditing(false);
          onEdit(id, text);
        }}
      />
    );
  return (
    <article aria-label="You" className="group -mb-1.5 flex flex-col items-end">
      {attachments.length > 0 && <MessageAttachmentChips attachments={attachments} />}
      <WrittenText text={content} />
      <div className="mt-0.5 -mr-1.5 flex opacity-0 transition-opacity group-focus-within:opacity-100 group-hover:opacity-100">
        <CopyAction text={content} />
        {/* After an edit the employee comes back to it. */}
        <Action label="Edit" autoFocus={isEditing === false} onClick={() => setEditing(true)}>
          <Pencil />
        </Action>
      </div>
    </article>
  );
}

/**
 * Shows where a reply is being written: in its last block, whichever that is. A selector that finds it would have the texts
 * of the whole window styled anew whenever a menu opens.
 */
function useCaret(reply: RefObject<HTMLElement | null>, isWriting = false, text = ''): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: each word may begin another block
  useLayoutEffect(() => {
    // The matches come in document order, so the last one is the innermost: for a list within a
    // list it is the inner item, for a table the last cell. Before the first word there is no
    // element, and nothing is marked.
    const block = isWriting && [...(reply.current?.querySelectorAll('p, li, pre, td') ?? [])].at(-1);
    if (!block) return;
    block.classList.add('caret');
    // Runs before the effect for the next text, so the old block loses its caret before another
    // gets one. As a layout effect this happens before painting, and two carets are not seen.
    return () => block.classList.remove('caret');
  }, [reply, isWriting, text]);
}

function Reply({ message, onRetry, onDecision, onUndo, onVote }: AssistantMessageViewProps) {
  const { id, content, reasoning, tools = [], thoughtMs, startedAt, isStreaming, stopped, vote } = message;
  const text = useRef<HTMLDivElement>(null);
  // The content is passed for its changes alone; without it the caret would stay in the block
  // where the reply began.
  useCaret(text, isStreaming, content);
  // Thinking ends with the first piece of content, though the reply streams on.
  const isThinking = Boolean(isStreaming) && !content;
  const isWaiting = tools.some(({ status }) => status === 'approval');
  const isActing = tools.some(({ status }) => status === 'running');
  // A finished thought without text is shown from 1500 ms on: 900 ms gives no line, 1500 ms does.
  // Reasoning that has text is shown however short it was.
  const showsThought = isThinking || Boolean(reasoning) || (thoughtMs ?? 0) >= WORTH_TELLING_MS;
  // A finished reply gets its text block even when empty, so that the word Stopped has a place.
  // Copying and voting need content, while Retry is offered without it.
  return (
    <article aria-label="Rivive" className="space-y-3">
      {showsThought && (
        <ThinkingDisclosure
          text={reasoning}
          isThinking={isThinking}
          startedAt={startedAt}
          durationMs={thoughtMs}
          waitingApproval={isWaiting}
        />
      )}
      <ToolSteps steps={tools} onDecision={onDecision} onUndo={onUndo} />
      {(content || !isStreaming) && (
        // It is read out once it is whole.
        <div ref={text} aria-busy={isStreaming} className="text-base wrap-anywhere xl:text-md">
          <MarkdownMessage text={content} codeFullWidth />
          {stopped && (
            <p className="mt-1 text-sm text-faint italic">
              Stopped{isActing && '. What you had approved was already sent.'}
            </p>
          )}
        </div>
      )}
      {!isStreaming && (
        <div className="-mt-1.5 -ml-1.75 flex">
          {content && <CopyAction text={content} toHtml={answerToHtml} />}
          <Action label="Retry" onClick={() => onRetry(id)}>
            <RotateCw />
          </Action>
          {content && (
            <>
              <Action label="Good response" aria-pressed={vote === 'up'} onClick={() => onVote(id, 'up')}>
                <ThumbsUp />
              </Action>
              <Action label="Bad response" aria-pressed={vote === 'down'} onClick={() => onVote(id, 'down')}>
                <ThumbsDown />
              </Action>
            </>
          )}
        </div>
      )}
    </article>
  );
}

/**
 * With memo a message is drawn again only if a prop is another object than before. A changed
 * message must therefore be a new object, and callbacks made anew at each render of the parent
 * would undo the saving.
 */
export const AssistantMessageView = memo((props: AssistantMessageViewProps) => (
  <PartErrorBoundary what="message" of={props.message}>
    {props.message.role === 'user' ? <UserMessage {...props} /> : <Reply {...props} />}
  </PartErrorBoundary>
));
