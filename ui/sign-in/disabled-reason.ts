import type { Workspace } from '../core/session';

/** Why an employee cannot enter a workspace of theirs: in a word or two, and in a sentence. */
const REASONS: Record<string, { label: string; text: string }> = {
  membership_inactive: {
    label: 'Access deactivated',
    text: 'Your access to this workspace has been deactivated by an administrator.',
  },
  membership_suspended: {
    label: 'Access suspended',
    text: 'Your access to this workspace is currently suspended.',
  },
  account_removed: {
    label: 'Account removed',
    text: 'Your account has been removed from this workspace.',
  },
};

const NO_REASON = { label: 'Unavailable', text: 'This workspace is currently unavailable.' };

export const disabledReason = ({ disabled_reason }: Workspace) => REASONS[disabled_reason ?? ''] ?? NO_REASON;
