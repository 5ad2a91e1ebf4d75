/** The note that a downloaded update leaves for the start that follows its installation. */
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { replaceOwnFile } from '../../utils/replace-file';

export const createUpdateFlag = (file: string, newVersion: string): void => replaceOwnFile(file, newVersion);

/**
 * The version that the application was just updated to. The flag is written when the download is complete, and whoever
 * then keeps the old version was not updated.
 */
export function checkIfJustUpdated(file: string, runningVersion: string): string | false {
  try {
    if (!existsSync(file)) return false;
    const version = readFileSync(file, 'utf8');
    // A flag that cannot be removed would tell the same news at every start.
    rmSync(file);
    return version === runningVersion && version;
  } catch (error) {
    console.warn('The just-updated flag is not usable:', error);
    return false;
  }
}
