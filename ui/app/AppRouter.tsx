import { Suspense, useEffect } from 'react';
import { BrowserRouter, HashRouter, Navigate, Route, Routes, useLocation, useNavigate } from 'react-router';
import { appConfig } from '../core/config';
import { DotSpinner } from '../core/controls';
import { desktop } from '../core/desktop';
import { fire } from '../core/events';
import { onDemand } from '../core/on-demand';
import { useAuthContext } from '../core/session';
import { local } from '../core/storage/local';
import { currentRoute, keepWantedRoute, setRouter } from '../core/window/navigation';
import { setPageName } from '../core/window/title';
import { BackgroundHandlers } from './BackgroundHandlers';
import { NotificationClickNavigator, WorkspaceChangeRedirect } from './navigators';
import { ProtectedRoute } from './ProtectedRoute';
import { getPageName } from './page-names';
import { REDIRECTS } from './routes';
import { screenAt, screens } from './screens';

/** The desktop application loads the page from a file, which has no paths of its own. */
const Router = desktop() ? HashRouter : BrowserRouter;

// The window's listeners are called in their order, and the router is yet to come.
window.addEventListener('popstate', () => fire('screen:leaving', {}));

/** Brings the screen along that it will show first. */
const Frame = onDemand(async () => {
  const [{ Frame }] = await Promise.all([
    import('./Frame'),
    screenAt(currentRoute().pathname)?.Screen.load(),
  ]);
  return Frame;
});

/** Loads the screen that the page begins with, so that the first picture already holds it. */
export async function loadFirstScreen(): Promise<void> {
  const addressed = screenAt(currentRoute().pathname);
  const leadsToLogin = addressed?.guarded && !local.get(appConfig.storage.authToken);
  if (leadsToLogin) keepWantedRoute();
  const first = leadsToLogin ? screenAt('/login') : addressed;
  await (first?.framed ? Frame : first?.Screen)?.load();
}

const routesOf = (group: typeof screens) =>
  group.map(({ path, Screen }) => <Route key={path} path={path} element={<Screen />} />);

const routes = (
  <>
    {routesOf(screens.filter(({ guarded }) => !guarded))}
    <Route element={<ProtectedRoute />}>
      {routesOf(screens.filter(({ guarded, framed }) => guarded && !framed))}
      <Route element={<Frame />}>{routesOf(screens.filter(({ framed }) => framed))}</Route>
    </Route>
  </>
);

const redirects = Object.entries(REDIRECTS).map(([from, to]) => (
  <Route key={from} path={from} element={<Navigate to={to} replace />} />
));

/** Lets plain modules navigate, and keeps the page name of the title in step with the route. */
function RouteTitleUpdater(): null {
  const navigate = useNavigate();
  const { pathname } = useLocation();
  useEffect(() => setRouter({ navigate }), [navigate]);
  useEffect(() => setPageName(getPageName(pathname)), [pathname]);
  return null;
}

function SwitchOverlay({ name }: { name: string }) {
  return (
    <div
      role="status"
      className="fixed inset-0 z-9999 grid place-content-center gap-5 bg-surface text-center text-base text-quiet"
    >
      <DotSpinner size="md" />
      <p>
        Switching to <bdi className="font-medium text-ink">{name}</bdi>...
      </p>
    </div>
  );
}

export function AppRouter() {
  const { workspaceVersion, switchingWorkspace, switchingToName } = useAuthContext();
  return (
    // A link shows the old screen until the new one is ready. After a change of workspace that would ask the new company for
    // what the address names in the old one.
    <Router useTransitions={switchingWorkspace ? false : undefined}>
      {switchingWorkspace && <SwitchOverlay name={switchingToName} />}
      <NotificationClickNavigator />
      <WorkspaceChangeRedirect />
      <RouteTitleUpdater />
      <BackgroundHandlers />
      <Suspense>
        <Routes key={workspaceVersion}>
          {routes}
          {redirects}
        </Routes>
      </Suspense>
    </Router>
  );
}
