/** Admission to the audio of one call, as the call endpoints give it. */
export interface CallTokenGrant {
  app_id: string;
  channel: string;
  token: string;
  /** This device among those who are heard. */
  uid: number;
}

/** What is heard of the others, each known by the number of their device; `remaining` counts them. */
export interface VoiceEvents {
  onRemoteAudio(uid: number, remaining: number): void;
  /** Also of everybody who is met, before they are heard. */
  onRemoteMuted(uid: number, muted: boolean): void;
  onRemoteLeft(uid: number, remaining: number): void;
  onVolumeLevels(levels: { uid: number; level: number }[]): void;
  onTokenWillExpire(): void;
  /** This stay is over, and only a new join brings the audio back. */
  onDisconnected(): void;
}

/** One stay in the audio of a call. */
export interface VoiceStay {
  setMuted(muted: boolean): void;
  renewToken(token: string): Promise<void>;
  leave(): Promise<void>;
}

/** The call's realtime channel, over which the pages of a call can speak to each other. */
export interface CallLine {
  /** Goes to all others, unless there is no connection. */
  say(event: `client-${string}`, message: object): void;
  /** Ends with the operation that it answers. `opened` is called whenever the connection is there (again). */
  hear(event: `client-${string}`, heard: (message: never) => void, opened: () => void): () => void;
}

/** Joins with the microphone, or fails and leaves nothing on. */
export type JoinVoice = (
  grant: CallTokenGrant,
  events: VoiceEvents,
  /** Asked when the microphone is open: it may have been muted while that took its time. */
  isMuted: () => boolean,
  line: CallLine,
) => Promise<VoiceStay>;

/** A company without an audio service admits to direct connections between the pages. */
const DIRECT = 'direct:';

export const joinVoice: JoinVoice = async (grant, ...rest) => {
  const join = grant.token.startsWith(DIRECT)
    ? (await import('./direct-voice')).joinDirectly
    : (await import('./service-voice')).joinService;
  return join(grant, ...rest);
};
