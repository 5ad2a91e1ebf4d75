import { toast } from '../../core/toast';

/** An emoji counts as one. */
export const countCodePoints = (text: string): number => [...text].length;

export const MOST_CHARACTERS = 10_000;

/** Whether a description is too long to be saved. Then the employee is told so. */
export function isTooLong(text: string, most = MOST_CHARACTERS): boolean {
  if (countCodePoints(text) <= most) return false;
  toast.error(
    'Not saved — description too long',
    `Shorten it to ${most.toLocaleString()} characters or fewer.`,
  );
  return true;
}
