import type { UpdateReport } from '../core/updates/events';

/** A check that ends sooner than this after the screen opened returns to the sign-in form only then. */
const LOGIN_UPDATE_HOLD_MS = 10_000;
const SHOWN_LOG_LINES = 4;

/** The update screen stands in place of the sign-in card unless the stage is `ready`. */
export type UpdateStage =
  | { name: 'ready' }
  | { name: 'downloading'; percent?: number; transferred?: number; total?: number }
  | { name: 'downloaded' };

export interface Updates {
  openedAt: number;
  stage: UpdateStage;
  /** The banner offers the new version. */
  offered: boolean;
  /** The offered version could not be downloaded. */
  hasFailed?: boolean;
  currentVersion?: string;
  newVersion?: string;
  log: string[];
  /** When a check that ended too soon returns to the sign-in form. */
  readyAt?: number;
}

export type UpdateStep =
  | UpdateReport
  | { type: 'accepted' }
  | { type: 'postponed' }
  | { type: 'refused' }
  | { type: 'not-installed'; error: string }
  | { type: 'held-long-enough' };

export const noUpdates = (openedAt: number): Updates => ({
  openedAt,
  stage: { name: 'ready' },
  offered: false,
  log: [],
});

const READY = { stage: { name: 'ready' }, readyAt: undefined } as const;

function withLog(updates: Updates, now: number, ...texts: string[]): Updates {
  const time = new Date(now).toLocaleTimeString();
  const log = [...updates.log, ...texts.map((text) => `[${time}] ${text}`)];
  return { ...updates, log: log.slice(-SHOWN_LOG_LINES) };
}

function checkEnded(updates: Updates, now: number): Updates {
  const readyAt = updates.openedAt + LOGIN_UPDATE_HOLD_MS;
  if (now >= readyAt) return { ...updates, ...READY };
  const seconds = Math.ceil((readyAt - now) / 1000);
  return withLog({ ...updates, readyAt }, now, `⏳ Please wait ${seconds}s...`);
}

export function reduceUpdates(updates: Updates, step: UpdateStep, now: number): Updates {
  switch (step.type) {
    case 'update-checking':
      return withLog(updates, now, '🔍 Checking for updates...');
    case 'update-available': {
      const { currentVersion, newVersion } = step.payload;
      const offer = { ...updates, currentVersion, newVersion, offered: true, hasFailed: false };
      return withLog(offer, now, `✅ Update found: v${newVersion}`);
    }
    case 'update-not-available':
      return checkEnded(withLog(updates, now, '✅ App is up to date!'), now);
    case 'update-error':
      return checkEnded(withLog(updates, now, `❌ Error: ${step.payload.message}`), now);
    case 'update-downloading': {
      const { percent, transferred, total } = step.payload;
      const { stage } = updates;
      const isNews = stage.name !== 'downloading' || stage.percent !== percent;
      const downloading: Updates = {
        ...updates,
        stage: { name: 'downloading', percent, transferred, total },
        readyAt: undefined,
      };
      return isNews && percent % 10 === 0
        ? withLog(downloading, now, `⬇️ Downloading: ${percent}%`)
        : downloading;
    }
    case 'update-downloaded':
      return withLog(
        { ...updates, stage: { name: 'downloaded' }, readyAt: undefined },
        now,
        `✅ Update downloaded: v${step.payload.version}`,
        '🔄 Installing and restarting...',
      );
    case 'update-successful':
      return withLog(
        { ...updates, ...READY },
        now,
        `🎉 Successfully updated to v${step.payload.currentVersion}!`,
      );
    case 'accepted':
      return { ...updates, offered: false, stage: { name: 'downloading' }, readyAt: undefined };
    case 'postponed':
      return { ...updates, offered: false };
    case 'refused':
      return { ...updates, ...READY, offered: true, hasFailed: true };
    case 'not-installed':
      return withLog(updates, now, `❌ Failed to restart: ${step.error}`);
    case 'held-long-enough':
      return { ...updates, ...READY };
  }
}
