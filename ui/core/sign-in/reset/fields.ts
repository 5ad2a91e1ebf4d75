import { EMPTY_CODE } from '../../controls';

/** What is typed on the way to a new password. It lives as long as the way does, so that a step back loses nothing. */
export interface ResetFields {
  email: string;
  code: readonly string[];
  password: string;
  confirmation: string;
}

export const NOTHING_TYPED: ResetFields = { email: '', code: EMPTY_CODE, password: '', confirmation: '' };

const MIN_PASSWORD_LENGTH = 8;

const INCOMPLETE_CODE = 'Please enter the complete 6-digit code.';

export const codeProblem = ({ code }: ResetFields): string => (code.includes('') ? INCOMPLETE_CODE : '');

/** Why the new password cannot be sent yet, or nothing. The server has rules of its own. */
export function resetProblem(fields: ResetFields): string {
  if (codeProblem(fields)) return INCOMPLETE_CODE;
  if (fields.password.length < MIN_PASSWORD_LENGTH) return 'Password must be at least 8 characters.';
  return fields.password === fields.confirmation ? '' : 'Passwords do not match.';
}

/** What each step of the way is given. */
export interface StepProps {
  fields: ResetFields;
  onChange(change: Partial<ResetFields>): void;
  error: string;
  busy: boolean;
  onSubmit(): void;
  onBack(): void;
}
