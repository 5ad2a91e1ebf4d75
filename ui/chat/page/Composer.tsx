/*
 * A plain message field that keeps its text in its own state and hands it on trimmed. Enter and
 * the button both end in `send`, so the check for a blank text and the clearing afterwards hold
 * for either.
 */
import { ArrowUp } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '../../core/controls';

interface ComposerProps {
  name: string;
  onSend(text: string): void;
}

/** Takes a text. Enter sends it, Shift and Enter begins a new line. */
export function Composer({ name, onSend }: ComposerProps) {
  const [text, setText] = useState('');
  const send = () => {
    // The disabled button does not stop Enter, so blank texts are turned away here too.
    if (!text.trim()) return;
    onSend(text.trim());
    setText('');
  };
  return (
    <form
      onSubmit={(event) => {
        // Otherwise the browser would submit the form itself and load the page anew.
        event.preventDefault();
        send();
      }}
      className="mx-8 mb-5 flex items-end gap-2 rounded-lg border border-edge p-2 focus-within:border-brand max-xl:mx-4"
    >
      <textarea
        aria-label={`Message ${name}`}
        placeholder={`Message ${name}`}
        rows={2}
        value={text}
        onChange={(event) => setText(event.currentTarget.value)}
        onKeyDown={(event) => {
          // While an input method is composing, Enter confirms the characters and must not send.
          if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
          // Keeps Enter from also putting a line break into the field.
          event.preventDefault();
          send();
        }}
        className="min-w-0 flex-1 resize-none bg-transparent px-1.5 py-1 text-base outline-none xl:text-md"
      />
      <IconButton
        type="submit"
        label="Send"
        disabled={!text.trim()}
        className="bg-brand text-white hover:bg-brand-pressed hover:text-white disabled:bg-track"
      >
        <ArrowUp className="size-4.5" />
      </IconButton>
    </form>
  );
}
