import { type ReactNode, type RefObject, Suspense, useState } from 'react';
import { onDemand } from '../../../core/on-demand';
import { attachVoiceNote, type Place } from './attachments';
import { readDraft } from './drafts';
import { tellVoiceIsAlone } from './send';
import { deliverVoiceRecording, type VoiceHost } from './voice';

const RecordingBar = onDemand(async () => (await import('./RecordingBar')).RecordingBar, { ahead: true });
const VoiceRecorderPopover = onDemand(
  async () => (await import('./VoiceRecorderPopover')).VoiceRecorderPopover,
  { ahead: true },
);

interface VoiceOptions {
  place: Place;
  host: VoiceHost;
  /** The microphone among the tools. */
  button: RefObject<HTMLElement | null>;
  /** Nothing is recorded any more in the place of the text. */
  onEnd(): void;
}

/** Voice notes: recorded in the place of the text, or in a panel above it. */
export function useVoice({ place, host, button, onEnd }: VoiceOptions) {
  const [recorder, setRecorder] = useState<'bar' | 'panel' | null>(null);
  const [isSending, setSending] = useState(false);

  const attach = (file: File, seconds: number) => attachVoiceNote(place, file, seconds);

  async function send(file: File, seconds: number): Promise<void> {
    setSending(true);
    await deliverVoiceRecording(place, file, seconds, host);
    setSending(false);
  }

  function canAdd(): boolean {
    const isAlone = readDraft(place.key).attachments.length === 0;
    if (!isAlone) tellVoiceIsAlone();
    return isAlone;
  }

  function close(): void {
    setRecorder(null);
    onEnd();
  }

  const view: ReactNode = (
    <Suspense>
      {recorder === 'bar' && (
        <RecordingBar
          onAdd={host.onSendMessage && attach}
          canAdd={canAdd}
          onSend={send}
          onLeave={attach}
          onClose={close}
        />
      )}
      {recorder === 'panel' && (
        <VoiceRecorderPopover triggerRef={button} onSave={send} onLeave={attach} onClose={close} />
      )}
    </Suspense>
  );

  return {
    view,
    /** The recording stands in the place of the text. */
    isInPlace: recorder === 'bar',
    isSending,
    async record(): Promise<void> {
      // The text stays until there is something to show instead.
      await RecordingBar.load().catch(() => {});
      setRecorder('bar');
    },
    recordBeside: () => setRecorder('panel'),
  };
}
