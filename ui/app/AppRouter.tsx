import { Suspense, useEffect } from 'react';
import { BrowserRouter, HashRouter, Navigate, Route, Routes, useLocation, useNavigate } from 'react-router';
import { appConfig } from '../core/config';
import { DotSpinner } from '../core/controls';
import { desktop } from '../core/desktop';
import { setRouter } from '../core/navigation';
import { onDemand } from '../core/on-demand';
import { HeartbeatRunner, useAuthContext } from '../core/session';
import { local } from '../core/storage/local';
import { isMainWindow } from '../core/window-kind';
import { setPageName } from '../core/window-title';
import { AuthHandoffPage } from '../sign-in/AuthHandoffPage';
import { NotificationClickNavigator, WorkspaceChangeRedirect } from './navigators';
import { ProtectedRoute } from './ProtectedRoute';
import { getPageName } from './page-names';
import { REDIRECTS, SCREENS } from './routes';

/** The desktop application loads the page from a file, which has no paths of its own. */
const Router = desktop() ? HashRouter : BrowserRouter;

const Frame = onDemand(async () => (await import('./Frame')).Frame);

const screens = SCREENS.map((route) => ({ ...route, Screen: onDemand(route.load) }));

/** Loads the screen that the page begins with, so that the first picture already holds it. */
export async function loadFirstScreen(): Promise<void> {
  const path = (desktop() ? location.hash.slice(1) : location.pathname) || '/';
  const addressed = screens.find((screen) => screen.path === path);
  const leadsToLogin = addressed?.guarded && !local.get(appConfig.storage.authToken);
  const first = leadsToLogin ? screens.find((screen) => screen.path === '/login') : addressed;
  await Promise.all([first?.Screen.load(), first?.framed && Frame.load()]);
}

// The keys keep two routes to one screen apart: each mounts it afresh.
const routesOf = (group: typeof screens) =>
  group.map(({ path, Screen }) => <Route key={path} path={path} element={<Screen key={path} />} />);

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

const GlobalCheckoutPopup = onDemand(
  async () => (await import('../attendance/work-time/GlobalCheckoutPopup')).GlobalCheckoutPopup,
);

const OfferCorner = onDemand(async () => (await import('./OfferCorner')).OfferCorner);

/** Draws nothing. */
const KeyboardShortcuts = onDemand(
  async () => (await import('../shell/keyboard/use-keyboard-shortcuts')).useKeyboardShortcuts,
);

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
        Switching to <span className="font-medium text-ink">{name}</span>...
      </p>
    </div>
  );
}

export function AppRouter() {
  const { loginCompleted, workspaceVersion, switchingWorkspace, switchingToName } = useAuthContext();
  return (
    <Router>
      {switchingWorkspace && <SwitchOverlay name={switchingToName} />}
      <Suspense>{loginCompleted && <KeyboardShortcuts />}</Suspense>
      <NotificationClickNavigator />
      <WorkspaceChangeRedirect />
      <RouteTitleUpdater />
      <HeartbeatRunner />
      <Suspense>{isMainWindow && loginCompleted && <GlobalCheckoutPopup />}</Suspense>
      <Suspense>
        <Routes key={workspaceVersion}>
          {routes}
          {redirects}
          {/* Not loaded on demand: it must forget the former session before the provider restores it. */}
          <Route path="/auth/handoff" element={<AuthHandoffPage />} />
        </Routes>
      </Suspense>
      <Suspense>{isMainWindow && loginCompleted && <OfferCorner />}</Suspense>
    </Router>
  );
}
