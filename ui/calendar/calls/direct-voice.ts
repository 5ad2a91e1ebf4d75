/** The audio of a call straight from page to page, which need no service but the realtime channel to find each other. */
import type { CallLine, JoinVoice, VoiceEvents, VoiceStay } from './voice';

const SIGNAL = 'client-voice';
const LOOK_MS = 250;
/** Each offer may take twice as long as the one before, the first twice as long as this. */
const PATIENCE_MS = 2000;
const GONE_MS = 20_000;

interface Signal {
  from: number;
  /** Everybody, if left out. */
  to?: number;
  muted: boolean;
  /** `new`: what was agreed with an earlier page of theirs is void. */
  presence?: 'new' | 'gone';
  description?: RTCSessionDescriptionInit;
  /** Numbers an offer; its answer repeats it. */
  attempt?: number;
}

interface Peer {
  speaker: HTMLAudioElement;
  connectedAt: number;
  attempt: number;
  /** For so long the present attempt may take. */
  patience: number;
  muted?: boolean;
  connection?: RTCPeerConnection;
}

async function levelOf([uid, { connection }]: [number, Peer]) {
  const reports = [...((await connection?.getStats()) ?? new Map()).values()];
  const level = reports.find(({ type }) => type === 'inbound-rtp')?.audioLevel ?? 0;
  return { uid, level: Math.round(level * 100) };
}

/** Of two pages the one with the smaller number offers a connection, until there is one. */
class DirectStay implements VoiceStay {
  readonly #peers = new Map<number, Peer>();
  readonly #timer = setInterval(() => void this.#look(), LOOK_MS);
  readonly #stopHearing: () => void;
  #presence: Signal['presence'] = 'new';
  #muted: boolean;

  constructor(
    private readonly uid: number,
    private readonly line: CallLine,
    private readonly microphone: MediaStream,
    private readonly events: VoiceEvents,
    muted: boolean,
  ) {
    this.#muted = muted;
    this.setMuted(muted);
    this.#stopHearing = line.hear(SIGNAL, (signal: Signal) => this.#hear(signal), this.#enter);
  }

  setMuted(muted: boolean): void {
    this.#muted = muted;
    for (const track of this.microphone.getTracks()) track.enabled = !muted;
    if (!this.#presence) this.#send({});
  }

  /** Anyone who may enter the call's channel may speak. */
  async renewToken(): Promise<void> {}

  async leave(): Promise<void> {
    this.#send({ presence: 'gone' });
    clearInterval(this.#timer);
    this.#stopHearing();
    for (const uid of this.#peers.keys()) this.#forget(uid);
    for (const track of this.microphone.getTracks()) track.stop();
  }

  /** Again whenever the realtime connection is back: somebody may have come in the meantime. */
  readonly #enter = (): void => {
    this.#send({ presence: this.#presence });
    this.#presence = undefined;
  };

  #send(signal: Partial<Signal>): void {
    this.line.say(SIGNAL, { from: this.uid, muted: this.#muted, ...signal });
  }

  #hear({ from, to = this.uid, muted, presence, description, attempt = 0 }: Signal): void {
    if (to !== this.uid || from === this.uid) return;
    if (presence) this.#forget(from, presence === 'gone');
    if (presence === 'gone') return;
    let peer = this.#peers.get(from);
    if (!peer) {
      peer = { speaker: new Audio(), connectedAt: Date.now(), attempt: 0, patience: PATIENCE_MS };
      this.#peers.set(from, peer);
      this.#send({ to: from });
    }
    if (peer.muted !== muted) this.events.onRemoteMuted(from, muted);
    peer.muted = muted;
    if (description?.type === 'offer') void this.#connect(from, peer, attempt, description);
    else if (description && attempt === peer.attempt)
      peer.connection?.setRemoteDescription(description).catch(this.#tell);
  }

  async #look(): Promise<void> {
    const now = Date.now();
    for (const [uid, peer] of this.#peers) {
      if (peer.connection?.connectionState === 'connected')
        Object.assign(peer, { connectedAt: now, patience: PATIENCE_MS });
      else if (now - peer.connectedAt > GONE_MS) this.#forget(uid, true);
      else if (this.uid < uid && now - peer.attempt > peer.patience) {
        peer.patience *= 2;
        void this.#connect(uid, peer, now);
      }
    }
    if (this.#peers.size === 0) return;
    this.events.onVolumeLevels(await Promise.all([...this.#peers].map(levelOf)));
  }

  async #connect(uid: number, peer: Peer, attempt: number, offer?: RTCSessionDescriptionInit): Promise<void> {
    peer.connection?.close();
    const connection = new RTCPeerConnection();
    Object.assign(peer, { connection, attempt });
    connection.ontrack = ({ streams: [stream = null] }) => {
      peer.speaker.srcObject = stream;
      peer.speaker.play().catch(this.#tell);
    };
    connection.onconnectionstatechange = () => {
      if (connection.connectionState === 'connected') this.events.onRemoteAudio(uid, this.#peers.size);
    };
    for (const track of this.microphone.getTracks()) connection.addTrack(track, this.microphone);
    // All candidates travel within the description; on one network they are found at once.
    const allFound = new Promise<void>((found) => {
      connection.onicecandidate = ({ candidate }) => candidate ?? found();
    });
    try {
      if (offer) await connection.setRemoteDescription(offer);
      await connection.setLocalDescription();
      await allFound;
      this.#send({ to: uid, attempt, description: connection.localDescription?.toJSON() });
    } catch (error) {
      // Closed by a later attempt, which goes on in its place.
      if (peer.connection === connection) this.#tell(error);
    }
  }

  readonly #tell = (error: unknown): void => console.error('[CALL] A direct connection failed:', error);

  #forget(uid: number, hasLeft = false): void {
    const peer = this.#peers.get(uid);
    if (!peer) return;
    this.#peers.delete(uid);
    peer.connection?.close();
    peer.speaker.srcObject = null;
    if (hasLeft) this.events.onRemoteLeft(uid, this.#peers.size);
  }
}

export const joinDirectly: JoinVoice = async ({ uid }, events, isMuted, line) => {
  // The open microphone is also what lets a page play sound in which nobody has clicked.
  const microphone = await navigator.mediaDevices.getUserMedia({ audio: true });
  return new DirectStay(uid, line, microphone, events, isMuted());
};
