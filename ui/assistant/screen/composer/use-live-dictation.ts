/*
 * Wraps the browser's speech recognition in a hook that passes on final phrases through `onFinal`
 * and keeps the uncertain rest in `interimText`. `running` holds the session in use, and its
 * handlers compare themselves with it: a session that ends while it is still there is started
 * again, and one that `end` has removed stays ended. If the service can't be reached before
 * anything was heard, `isSupported` turns false, so that the caller can record instead.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { desktop } from '../../../core/desktop';

interface SpeechResults {
  resultIndex: number;
  results: ArrayLike<ArrayLike<{ transcript: string }> & { isFinal: boolean }>;
}

/** The browser's own recognition, as far as it is used here. */
interface SpeechRecognition {
  continuous: boolean;
  interimResults: boolean;
  lang: string;
  onresult: ((event: SpeechResults) => void) | null;
  onerror: ((event: { error: string }) => void) | null;
  onend: (() => void) | null;
  start(): void;
  stop(): void;
  abort(): void;
}
type RecognitionClass = new () => SpeechRecognition;

const BLOCKED = 'Microphone access was blocked — allow it in your browser settings to dictate.';
const FAILURES: Record<string, string> = {
  'not-allowed': BLOCKED,
  'service-not-allowed': BLOCKED,
  'audio-capture': "Couldn't reach your microphone. Check that one is connected and not in use.",
};
/** Pauses and own ends are none. */
const HARMLESS = ['aborted', 'no-speech'];

/**
 * Undefined in the desktop app, even if its window has such a class, and in browsers that have
 * neither name.
 */
function recognitionOfBrowser(): RecognitionClass | undefined {
  const { SpeechRecognition, webkitSpeechRecognition } = window as {
    SpeechRecognition?: RecognitionClass;
    webkitSpeechRecognition?: RecognitionClass;
  };
  return desktop() ? undefined : (SpeechRecognition ?? webkitSpeechRecognition);
}

interface LiveDictationOptions {
  onFinal(text: string): void;
  onError(text: string): void;
}

/** Writes while somebody speaks, where the browser can. */
export function useLiveDictation({ onFinal, onError }: LiveDictationOptions) {
  const [Recognition, setRecognition] = useState(() => recognitionOfBrowser());
  const [isListening, setListening] = useState(false);
  const [interimText, setInterimText] = useState('');
  const running = useRef<SpeechRecognition>(null);

  /** What was said last may still arrive, unless it is thrown away. */
  function end(isKept: boolean): void {
    const ended = running.current;
    // Cleared before `stop` or `abort`, since `onend` would otherwise take the end for a pause and
    // start again.
    running.current = null;
    setListening(false);
    setInterimText('');
    if (isKept) ended?.stop();
    else if (ended) {
      // Detached first, so that no late result reaches `onFinal`. After `stop` the handler stays,
      // and the last phrase is still written.
      ended.onresult = null;
      ended.abort();
    }
  }
  // Leaving the screen drops the session and frees the microphone.
  const leave = useEffectEvent(() => end(false));
  useEffect(() => () => leave(), []);

  function start(): void {
    // A second press while it listens must not open a second session.
    if (!Recognition || running.current) return;
    const recognition = new Recognition();
    let hasHeard = false;
    Object.assign(recognition, { continuous: true, interimResults: true, lang: 'en-US' });
    recognition.onresult = ({ results, resultIndex }) => {
      hasHeard = true;
      // Results before `resultIndex` have not changed. Taking them again would write their phrases
      // twice.
      const changed = Array.from(results).slice(resultIndex);
      const textOf = (isFinal: boolean) =>
        changed
          .filter((result) => result.isFinal === isFinal)
          .map((result) => result[0]?.transcript.trim())
          .join(' ');
      const final = textOf(true);
      if (final) onFinal(final);
      // A result that arrives after `end` may still be written, but must not bring back the
      // interim text.
      if (running.current === recognition) setInterimText(textOf(false));
    };
    recognition.onerror = ({ error }) => {
      // No message and no `end`: `onend` follows and starts the session again.
      if (HARMLESS.includes(error)) return;
      end(false);
      // Its service cannot be reached: the next press records instead.
      if (error === 'network' && !hasHeard) setRecognition(undefined);
      else onError(FAILURES[error] ?? 'Speech recognition stopped unexpectedly. Try again.');
    };
    // It ends by itself after a pause.
    recognition.onend = () => {
      if (running.current !== recognition) return;
      try {
        recognition.start();
      } catch {
        end(false);
      }
    };
    try {
      recognition.start();
    } catch {
      onError("Couldn't start dictation. Try again.");
      return;
    }
    // Set only after `start` has succeeded, so a failed start leaves nothing running and the next
    // press can try again.
    running.current = recognition;
    setListening(true);
  }

  return { isSupported: Recognition !== undefined, isListening, interimText, start, end };
}
