import type { UpdateStage } from './updates';

/** While it installs there is nothing to say or to decide here. */
export type OpenStage = Exclude<UpdateStage, { name: 'installing' }>;

/** The next step, which the employee decides about. */
export type Decision = 'check' | 'download' | 'install';

interface Words {
  title: string;
  text?: string;
  /** What the updater itself said of a failure, for anyone who can read that. */
  details?: string;
  action?: { name: string; does: Decision };
}

export function wordsOf(stage: OpenStage): Words {
  switch (stage.name) {
    case 'checking':
      return { title: 'Checking for Updates' };
    case 'unchecked':
      return {
        title: 'Couldn’t Check for Updates',
        text: 'Please try again later.',
        details: stage.problem,
        action: { name: 'Try Again', does: 'check' },
      };
    case 'latest':
      return {
        title: 'You are running the latest version',
        text: stage.version && `Version ${stage.version}`,
      };
    case 'available': {
      const { release, problem } = stage;
      return {
        title: 'Update Available',
        text: `Version ${release.version} ${problem ? 'could not be downloaded' : 'is ready to install'}`,
        details: problem,
        action: { name: problem ? 'Try Again' : 'Update Now', does: 'download' },
      };
    }
    case 'downloading':
      return { title: 'Downloading Update', text: 'You can go on working meanwhile.' };
    case 'downloaded':
      return {
        title: 'Update Ready!',
        text:
          stage.problem ??
          `Version ${stage.release.version} is installed when you close Rivive, or now with a restart.`,
        action: { name: 'Restart Now', does: 'install' },
      };
  }
}
