/** The file that a downloaded update leaves for the first start of the new version. */
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { replaceOwnFile } from '../../utils/replace-file';

export const createUpdateFlag = (file: string, newVersion: string): void => replaceOwnFile(file, newVersion);

/** Returns the version that the application was just updated to. After a failed installation the old version still runs. */
export function checkIfJustUpdated(file: string, runningVersion: string): string | false {
  try {
    if (!existsSync(file)) return false;
    const version = readFileSync(file, 'utf8');
    // Before the answer: a flag that cannot be removed would announce the update at every start.
    rmSync(file);
    return version === runningVersion && version;
  } catch (error) {
    console.warn('The just-updated flag is not usable:', error);
    return false;
  }
}
