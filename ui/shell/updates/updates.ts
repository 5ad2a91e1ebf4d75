import type { UpdateReport } from '../../core/updates/events';

interface Release {
  version: string;
  /** The version that runs. */
  current?: string;
  notes?: string;
}

/** How far the way to the next version has come. A problem belongs to the last attempt to go on. */
export type UpdateStage =
  | { name: 'checking' }
  | { name: 'unchecked'; problem: string }
  | { name: 'latest'; version?: string }
  | { name: 'available'; release: Release; problem?: string }
  | { name: 'downloading'; release: Release; percent?: number; transferred?: number; total?: number }
  | { name: 'downloaded'; release: Release; problem?: string }
  | { name: 'installing'; release: Release };

export interface Updates {
  stage: UpdateStage;
  /** The employee is to hear of the stage without asking. */
  isNews: boolean;
}

/** What the updater reports, and what the employee does. */
export type UpdateStep = UpdateReport | { type: 'check' | 'download' | 'install' | 'postpone' };

export const NO_UPDATES: Updates = { stage: { name: 'latest' }, isNews: false };

const news = (stage: UpdateStage): Updates => ({ stage, isNews: true });
const quietly = (stage: UpdateStage): Updates => ({ stage, isNews: false });

/** Checks that the employee did not ask for run all day long: they show nothing but a version that can be had. */
export function reduceUpdates(updates: Updates, step: UpdateStep): Updates {
  const { stage } = updates;
  const release = 'release' in stage ? stage.release : undefined;
  const isUnderWay = stage.name === 'downloading' || stage.name === 'installing';
  switch (step.type) {
    case 'check':
      return release ? updates : quietly({ name: 'checking' });
    case 'update-available': {
      const { newVersion: version, currentVersion: current, releaseNotes } = step.payload;
      if (isUnderWay || (stage.name === 'downloaded' && stage.release.version === version)) return updates;
      const notes = typeof releaseNotes === 'string' ? releaseNotes.trim() : undefined;
      return news({ name: 'available', release: { version, current, notes } });
    }
    case 'update-not-available':
      if (isUnderWay || stage.name === 'downloaded') return updates;
      return quietly({ name: 'latest', version: step.payload.currentVersion });
    case 'download':
      return release ? quietly({ name: 'downloading', release }) : updates;
    case 'update-downloading':
      return stage.name === 'downloading' ? quietly({ ...stage, ...step.payload }) : updates;
    case 'update-downloaded':
      return news({ name: 'downloaded', release: { ...release, version: step.payload.version } });
    case 'install':
      return release ? quietly({ name: 'installing', release }) : updates;
    case 'update-error': {
      const problem = step.payload.message;
      if (stage.name === 'checking') return quietly({ name: 'unchecked', problem });
      if (stage.name === 'downloading') return news({ name: 'available', release: stage.release, problem });
      if (stage.name === 'installing') return news({ name: 'downloaded', release: stage.release, problem });
      return updates;
    }
    case 'postpone':
      return quietly(stage);
    case 'update-checking':
    case 'update-successful':
      return updates;
  }
}
