/*
 * Lets a person who has signed in choose a workspace, and skips the question when there is only
 * one and it is open. On arrival an empty list leads to the login page, and a single open
 * workspace goes through the same select as a click. select allows one run at a time, hands the
 * session to enterWorkspace and turns a failure into a text, after which the list can be used
 * again.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { Button, DotSpinner, Wordmark } from '../core/controls';
import { useAuthContext, type Workspace } from '../core/session';
import { isolated } from '../core/text';
import { navigate } from '../core/window/navigation';
import { Card } from './Card';
import { ErrorBox } from './fields';
import { disabledReason, enterWorkspace, idOf, selectionErrorText } from './select-workspace';
import { useLogin } from './use-login';
import { WorkspaceButton } from './WorkspaceButton';

const ALL_DISABLED = 'All your workspaces have been disabled. Please contact your administrator.';

/** Between the two steps of a sign-in: which of several companies to work in. */
export function WorkspaceSelectorPage() {
  const session = useAuthContext();
  const { logout } = useLogin();
  const { workspaces, employee, loading } = session;
  // Serves as the lock as well as the mark: undefined means that no selection runs, an id tells
  // which row shows the spinner.
  const [selectedId, setSelectedId] = useState<number>();
  const [error, setError] = useState('');
  const enabled = workspaces.filter((workspace) => !workspace.is_disabled).length;
  const selecting = selectedId !== undefined;

  async function select(workspace: Workspace): Promise<void> {
    // The selected row stays enabled to keep its focus, so a second click on it does arrive here.
    if (selecting) return;
    if (workspace.is_disabled) {
      // A closed workspace is explained without a request and without taking the lock.
      setError(disabledReason(workspace).text);
      return;
    }
    setError('');
    setSelectedId(idOf(workspace));
    try {
      await enterWorkspace(session, workspace);
    } catch (failure) {
      setError(selectionErrorText(failure));
    } finally {
      // Releases the lock after a failure too; otherwise the other rows and the sign-out button
      // would stay disabled.
      setSelectedId(undefined);
    }
  }

  // As an effect event it sees the current list and select without being a dependency. The render
  // that shows an error therefore does not run it again, and a refused single workspace is tried
  // once, not in a loop.
  const arrive = useEffectEvent(() => {
    const [only] = workspaces;
    if (!only) navigate('/login');
    else if (workspaces.length === 1 && enabled === 1) select(only);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another list is another choice; the same one is not
  useEffect(() => {
    // While the session loads, an empty list proves nothing yet and must not lead to the login
    // page.
    if (!loading) arrive();
  }, [loading, workspaces]);

  // Covers the loading as well as the moment before the effect navigates away.
  if (workspaces.length === 0) {
    return (
      <div className="grid min-h-dvh place-items-center bg-ground">
        <DotSpinner size="lg" />
      </div>
    );
  }

  // ' First Last ' gives 'First'. A blank name gives '' and a missing employee undefined, and both
  // leave the greeting without a name.
  const firstName = employee?.name?.trim().split(/\s+/)[0];
  return (
    <Card>
      <Wordmark className="h-7.5 self-start" />
      <h1 className="mt-7 text-xl font-semibold wrap-anywhere">
        Welcome back{firstName && `, ${isolated(firstName)}`}
      </h1>
      <p className="mt-1 text-sm text-quiet">
        {enabled > 0
          ? `Select a workspace to continue. ${enabled} of ${workspaces.length} available.`
          : 'No active workspaces available.'}
      </p>
      <ErrorBox>{error || (enabled === 0 ? ALL_DISABLED : '')}</ErrorBox>
      {/* Of the two that can scroll, the list gives way before what went wrong does. */}
      <ul className="mt-5 min-h-20 shrink-99 divide-y divide-line overflow-y-auto rounded-lg border border-line">
        {workspaces.map((workspace) => (
          <li key={idOf(workspace)}>
            <WorkspaceButton
              workspace={workspace}
              selected={idOf(workspace) === selectedId}
              disabled={selecting}
              onClick={() => select(workspace)}
            />
          </li>
        ))}
      </ul>
      <footer className="mt-5 flex items-center justify-between gap-3 text-xs text-faint">
        <span className="min-w-0 truncate" title={employee?.email}>
          Signed in as {employee?.email}
        </span>
        <Button
          variant="outline"
          size="sm"
          disabled={selecting}
          onClick={async () => {
            // The login page is opened only after logout has finished.
            await logout();
            navigate('/login');
          }}
        >
          Sign out
        </Button>
      </footer>
    </Card>
  );
}
