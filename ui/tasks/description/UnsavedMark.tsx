import { FailureMark } from '../../core/controls';
import { type UnsavedTexts, useWaits } from './unsaved-texts';

interface UnsavedMarkProps {
  id: number;
  texts: readonly UnsavedTexts[];
}

/** In lists that lead to a record: a text of it was refused or overtaken, perhaps after the employee had left it. */
export const UnsavedMark = ({ id, texts }: UnsavedMarkProps) =>
  useWaits(id, texts) && <FailureMark label="Not saved" />;
