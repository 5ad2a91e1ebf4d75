/** The audio of a call through the company's audio service. */
import type { CallTokenGrant, JoinVoice } from './voice';

/** The service's own code keeps trying for as long as there is no network. */
const PATIENCE_MS = 20_000;
/** It writes warnings and errors, no more. */
const LOG_LEVEL = 3;

/** Administrators paste it with blanks and quotes. */
export function readAppId({ app_id }: CallTokenGrant): string {
  const id = (app_id ?? '').trim().replace(/^["']+|["']+$/g, '');
  if (/^[\da-f]{32}$/i.test(id)) return id;
  throw new Error(
    `Agora App ID from the backend is invalid: ${JSON.stringify(app_id)} (${id.length} usable chars, expected 32 hex). Fix it in Super Admin → System Settings → Calling → App ID.`,
  );
}

/**
 * The race ends only the waiting: the work itself runs on, and once the race is settled a late
 * timeout changes nothing.
 */
const within = <Value>(limit: number, work: Promise<Value>): Promise<Value> =>
  Promise.race([
    work,
    new Promise<never>((_, fail) => {
      setTimeout(() => fail(new Error('Could not reach the call service.')), limit);
    }),
  ]);

export const joinService: JoinVoice = async (grant, events, isMuted) => {
  const app = readAppId(grant);
  const { default: sdk } = await import('agora-rtc-sdk-ng');
  sdk.setLogLevel(LOG_LEVEL);
  const client = sdk.createClient({ mode: 'rtc', codec: 'vp8' });
  /** Also those who are muted, of whom no audio comes. */
  const others = new Set<number>();

  // Handlers are attached before the join, so that those who are already in the channel are
  // reported too. Whoever joins counts as muted until their audio is published.
  client.on('user-joined', ({ uid }) => {
    others.add(Number(uid));
    events.onRemoteMuted(Number(uid), true);
  });
  client.on('user-published', async (user, kind) => {
    if (kind !== 'audio') return;
    const uid = Number(user.uid);
    try {
      (await client.subscribe(user, kind)).play();
    } catch (error) {
      return console.error('[CALL] Failed to subscribe to remote audio:', error);
    }
    // A set, so that nobody counts twice: after 7 and 9 have joined, audio from 7 leaves the size
    // at 2.
    others.add(uid);
    events.onRemoteMuted(uid, false);
    events.onRemoteAudio(uid, others.size);
  });
  client.on('user-unpublished', (user, kind) => {
    if (kind === 'audio') events.onRemoteMuted(Number(user.uid), true);
  });
  client.on('user-left', (user) => {
    others.delete(Number(user.uid));
    events.onRemoteLeft(Number(user.uid), others.size);
  });
  client.on('volume-indicator', (levels) =>
    events.onVolumeLevels(levels.map(({ uid, level }) => ({ uid: Number(uid), level }))),
  );
  client.on('token-privilege-will-expire', events.onTokenWillExpire);
  client.on('connection-state-change', (now, before) => {
    // Only a direct step from CONNECTED counts, so a join that fails while still connecting is not
    // reported here as a lost stay.
    if (before === 'CONNECTED' && now === 'DISCONNECTED') events.onDisconnected();
  });
  client.enableAudioVolumeIndicator();

  try {
    // The limit covers the join alone; the employee may take longer to answer the browser's
    // question about the microphone.
    await within(PATIENCE_MS, client.join(app, grant.channel, grant.token, grant.uid));
    const microphone = await sdk.createMicrophoneAudioTrack();
    const close = () => {
      microphone.stop();
      microphone.close();
    };
    // From here the microphone is open, and the outer catch knows only the client: a failure has
    // to close the track here, or it would stay on.
    try {
      // Muted before anybody can hear it.
      await microphone.setMuted(isMuted());
      await client.publish(microphone);
    } catch (error) {
      close();
      throw error;
    }
    return {
      setMuted: (muted) =>
        void microphone
          .setMuted(muted)
          .catch((error: unknown) => console.warn('[CALL] Error toggling mute:', error)),
      renewToken: (token) => client.renewToken(token),
      async leave() {
        // Listeners go first, so that nothing the departure sets off reaches the events. A failed
        // leave is only logged, and the microphone is closed by then.
        client.removeAllListeners();
        close();
        await client.leave().catch((error: unknown) => console.warn('[CALL] Error leaving channel:', error));
      },
    };
  } catch (error) {
    // A failure to leave is swallowed, so that the caller gets the error that stopped the join.
    client.removeAllListeners();
    await client.leave().catch(() => {});
    throw error;
  }
};
