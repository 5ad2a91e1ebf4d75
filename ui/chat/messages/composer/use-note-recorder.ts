import { useEffect, useEffectEvent, useState } from 'react';
import { useIsTalking } from '../../../calendar';
import { useRecorder } from '../../../core/media';
import { largestRecording } from './voice';

/** Records a voice note, as `useRecorder`. It pauses once a call is answered: what is said there is not for its readers. */
export function useNoteRecorder(onLeave: (file: File, seconds: number) => void) {
  const [mostBytes] = useState(largestRecording);
  const recorder = useRecorder(onLeave, mostBytes);

  const isTalking = useIsTalking();
  const pause = useEffectEvent(() => {
    if (recorder.phase === 'recording') recorder.toggle();
  });
  useEffect(() => {
    if (isTalking) pause();
  }, [isTalking]);

  return recorder;
}
