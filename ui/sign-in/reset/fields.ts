import { EMPTY_CODE } from '../../core/controls';

/** What is typed on the way to a new password. It lives as long as the way does, so that a step back loses nothing. */
export interface ResetFields {
  email: string;
  code: readonly string[];
  password: string;
  confirmation: string;
}

export const NOTHING_TYPED: ResetFields = { email: '', code: EMPTY_CODE, password: '', confirmation: '' };

const MIN_PASSWORD_LENGTH = 8;

export const codeProblem = ({ code }: ResetFields): string =>
  code.includes('') ? 'Please enter the complete 6-digit code.' : '';

/** Why a new password cannot be sent yet, or nothing. The server has rules of its own. */
export function passwordProblem({
  password,
  confirmation,
}: Pick<ResetFields, 'password' | 'confirmation'>): string {
  if (password.length < MIN_PASSWORD_LENGTH) return 'Password must be at least 8 characters.';
  return password === confirmation ? '' : 'Passwords do not match.';
}

export const resetProblem = (fields: ResetFields): string => codeProblem(fields) || passwordProblem(fields);

/** What each step of the way is given. */
export interface StepProps {
  fields: ResetFields;
  onChange(change: Partial<ResetFields>): void;
  error: string;
  busy: boolean;
  onSubmit(): void;
  onBack(): void;
}
