import { desktop } from '../core/desktop';
import { EXPIRED_TEXT, setWorkspaceSelectionInProgress } from '../core/request';
import {
  type AuthContextValue,
  employeeInWorkspace,
  getProfileApi,
  selectWorkspaceApi,
  type Workspace,
} from '../core/session';
import { enterWantedRoute } from '../core/window/navigation';
import { openMainWindow } from './complete-sign-in';
import { statusOf, troubleText } from './refusals';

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

/** The number by which the server knows the workspace. */
export const idOf = (workspace: Workspace): number => workspace.company.id || workspace.workspace_id;

/** A failure whose text is meant for the employee as it stands. */
class NotEntered extends Error {}

const mentions = (text: string, words: string[]) => words.some((word) => text.includes(word));

/** Passes on what the server says of the employee's standing; any other refusal is put in plain words. */
async function explained<T>(answer: Promise<T>, standing: string[], otherwise: string): Promise<T> {
  try {
    return await answer;
  } catch (failure) {
    const { message } = failure as Error;
    if (mentions(message, standing)) throw new NotEntered(message);
    // Another workspace would not help.
    const trouble = statusOf(failure) === 401 ? EXPIRED_TEXT : troubleText(failure);
    throw new NotEntered(trouble ?? otherwise);
  }
}

/** Exchanges the first-step token for the workspace's, completes the session with it and opens the main window. */
export async function enterWorkspace(session: AuthContextValue, workspace: Workspace): Promise<void> {
  const { token, workspaces, pusherConfig, chatSettings, setAuth } = session;
  // A refusal here says something about the workspace, not about the session.
  setWorkspaceSelectionInProgress(true);
  try {
    if (!token) throw new Error('No authentication token available');
    const { data } = await explained(
      selectWorkspaceApi(token, { workspace_id: idOf(workspace) }),
      ['inactive', 'disabled', 'suspended'],
      'Unable to access this workspace. Please try another one.',
    );
    const profile = await explained(
      getProfileApi(data.token),
      ['inactive', 'disabled'],
      'Failed to load profile for this workspace. Please try another one.',
    );
    setAuth({
      token: data.token,
      employee: employeeInWorkspace(data),
      profileData: profile.data,
      pusherConfig: pusherConfig ?? undefined,
      chatSettings: chatSettings ?? undefined,
      workspaces,
      currentWorkspace: workspace,
    });
  } finally {
    setWorkspaceSelectionInProgress(false);
  }
  if (desktop()) await openMainWindow();
  else setTimeout(enterWantedRoute, 50);
}

export function selectionErrorText(failure: unknown): string {
  const { message } = failure as Error;
  if (failure instanceof NotEntered) return message;
  console.error('❌ [COMPANY SELECTOR] Failed to select company:', failure);
  if (mentions(message, ['disabled', 'ACCOUNT_DISABLED', 'inactive'])) return message;
  if (message.includes('500')) return 'Server error. Please try again later.';
  return message || 'Failed to select workspace. Please try again.';
}
