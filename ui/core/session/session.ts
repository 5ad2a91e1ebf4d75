import { createStore } from 'zustand/vanilla';
import { fire, type WindowEvents } from '../events';
import { EXPIRED_TEXT, PresenceAPI, sessionToken, setWorkspaceSelectionInProgress } from '../request';
import { UNSENT_PREFIX } from '../storage/keys';
import { afterTyping } from '../window/after-typing';
import {
  employeeInWorkspace,
  getProfileApi,
  getWorkspacesApi,
  type ProfileChanges,
  switchWorkspaceApi,
  updateProfileApi,
} from './client';
import { type ChangedFields, isTemporary, RESTORING, reduceSession, type SessionEvent } from './state';
import {
  readSession,
  storeEmployee,
  storeProfile,
  storeSession,
  storeWorkspaces,
  wipeStorage,
} from './stored-session';
import { endDesktopSession, handOverSession, handOverSettings, handOverStorage } from './tracking';
import type { AuthSession, EmployeeProfile, SessionEmployee, Workspace } from './types';
import { companyOf, workspaceOf } from './workspaces';

/** Tells the caches of names and pictures who is signed in. Nothing depends on it. */
function introduce(
  employee: Partial<SessionEmployee> | null | undefined,
  picture: string | null | undefined,
): void {
  if (!employee?.id) return;
  const { id, name } = employee;
  import('../images/profile-cache')
    .then(({ updateProfileInCache }) => updateProfileInCache(Number(id), name || 'Unknown', picture || ''))
    .catch(() => {});
}

/** A complete session names the employee's company and the workspace that belongs to it. */
function completed(given: AuthSession): AuthSession {
  const { workspaces, profileData } = given;
  const ofProfile = workspaceOf(workspaces ?? [], profileData?.employee?.company_id);
  const session = { ...given, currentWorkspace: given.currentWorkspace ?? ofProfile ?? null };
  if (isTemporary(session)) {
    console.log('[AUTH CONTEXT] Skipping company_id validation - multi-workspace temporary state');
    return session;
  }
  setWorkspaceSelectionInProgress(false);
  const company_id = companyOf(session.employee, profileData);
  if (!company_id) {
    console.error('❌ [AUTH CONTEXT] Cannot complete login - missing company_id');
    throw new Error('Invalid user profile: missing company_id. Please contact support.');
  }
  return { ...session, employee: { ...session.employee, company_id } };
}

async function listWorkspaces(token: string): Promise<Workspace[] | undefined> {
  try {
    return (await getWorkspacesApi(token)).workspaces;
  } catch (error) {
    console.warn('[AUTH CONTEXT] /employee/workspaces failed:', (error as Error).message);
    return undefined;
  }
}

/** Runs a step of signing out; whatever it meets, the others follow. */
function attempt(step: () => void, failure: string): void {
  try {
    step();
  } catch (error) {
    console.error(`[AUTH CONTEXT] ${failure} threw — continuing`, error);
  }
}

/** Between two tries to bring a restored session up to date; each pause is twice the one before. */
const FIRST_PAUSE = 30_000;
const LONGEST_PAUSE = 300_000;

/** What the page knows of the session. Everything that changes it happens here. */
export const sessionStore = createStore(() => RESTORING);
const { getState } = sessionStore;

/** The token whose profile is being fetched. */
let refreshing: string | undefined;
let bootRefreshDone = false;
let profileChanges = 0;

/** The company's object store. The credentials live in the session's memory only; a restored one lacks them at first. */
export const getSessionStorage = () => getState().profileData?.storageSettings;

export const getSessionEmployee = () => getState().employee;

/** Where this employee's unsent work is kept: what they write at another company, or somebody else does, has its own place. */
export function unsentKey(name: string): string {
  const { id, company_id } = getSessionEmployee() ?? {};
  // `own-work` takes the first two numbers in it for the ids.
  return `${UNSENT_PREFIX}${name.replace(/_(?=\d)/g, '-')}_${company_id}_${id}`;
}

const dispatch = (event: SessionEvent): void =>
  sessionStore.setState((state) => reduceSession(state, event), true);

function restore(): void {
  if (!getState().loading) return;
  const stored = readSession();
  dispatch({ type: 'restored', stored });
  const { token, employee, profileData, loginCompleted } = getState();
  if (stored.damaged) return;
  if (loginCompleted && stored.employee && !stored.employee.company_id) storeEmployee(employee);
  const self = employee?.id ? employee : profileData?.employee;
  introduce(self, self?.profile_image);
  if (token && stored.hasProfile) handOverSession(token, profileData);
}

function setAuth(given: AuthSession): void {
  const session = completed(given);
  storeSession(session);
  dispatch({ type: 'signedIn', session });
  introduce(session.employee, session.profileData?.employee.profile_image);
  handOverSession(session.token, session.profileData);
  handOverStorage(session.profileData);
}

function end(hasExpired: boolean): void {
  attempt(() => {
    // It reads the token that is about to go.
    PresenceAPI.sendOfflineBeacon();
  }, 'presence offline on logout');
  setWorkspaceSelectionInProgress(false);
  const { email } = getState().employee ?? {};
  dispatch({ type: 'cleared', hasExpired });
  attempt(() => wipeStorage(hasExpired, email), 'per-user storage wipe');
  attempt(() => fire('workspace:changed'), 'workspace cache teardown');
  console.log('✅ Auth state cleared');
}

const clearAuth = () => end(false);

/** The server takes the token no more: the session ends here and in the desktop process, which stops tracking. */
function expire(refusedToken = getState().token): void {
  const { token } = getState();
  if (!token || refusedToken !== token) return;
  endDesktopSession(token);
  // The rest of a sentence would stand in the sign-in form.
  afterTyping(() => {
    if (getState().token !== token) return;
    const leaving: WindowEvents['screen:leaving'] = {};
    fire('screen:leaving', leaving);
    // What is written is kept under the name of its employee, who has to be known until then.
    if (leaving.hasWritten) queueMicrotask(() => getState().token === token && end(true));
    else end(true);
  });
}

/** Whether the session, here and in storage, is still the one that the token belongs to. */
const isStill = (token: string) => getState().token === token && sessionToken() === token;

function takeRefreshed(profile: EmployeeProfile, listed: Workspace[] | undefined): void {
  dispatch({ type: 'refreshed', profile, listed });
  storeEmployee(getState().employee);
  storeProfile(profile);
  storeWorkspaces(getState().workspaces, getState().currentWorkspace);
  introduce(profile.employee, profile.employee.profile_image);
  handOverSettings(profile);
  handOverStorage(profile);
}

/** Shows what the employee has changed of their profile and the server has saved. */
export function takeProfileChange(fields: ChangedFields): void {
  dispatch({ type: 'profileChanged', fields });
  const { employee, profileData } = getState();
  storeEmployee(employee);
  if (profileData) storeProfile(profileData);
}

async function fetchProfile(
  token: string,
  isQuiet: boolean,
): Promise<[EmployeeProfile, Workspace[] | undefined]> {
  const before = profileChanges;
  const [profile, listed] = await Promise.all([getProfileApi(token, isQuiet), listWorkspaces(token)]);
  // What was asked for before the employee changed something would take the change back.
  return profileChanges === before ? [profile.data, listed] : fetchProfile(token, isQuiet);
}

/** Brings the profile, the workspaces and the company's settings up to date, here and in the desktop process. */
export async function refreshProfile(isQuiet = false): Promise<void> {
  const { token } = getState();
  if (!token) {
    console.error('❌ Cannot refresh profile: No token available');
    return;
  }
  if (refreshing === token) return;
  refreshing = token;
  try {
    const [profile, listed] = await fetchProfile(token, isQuiet);
    // The answer for a workspace that was left, or a session that ended, is nobody's any more.
    if (isStill(token)) takeRefreshed(profile, listed);
  } catch (error) {
    console.error('❌ [AUTH CONTEXT] Failed to refresh profile:', error);
    throw error;
  } finally {
    if (refreshing === token) refreshing = undefined;
  }
}

/** Changes the employee's profile at the server, then everywhere here. Fails with the reason in words. */
export async function changeProfile(changes: ProfileChanges): Promise<void> {
  const { token } = getState();
  if (!token) return;
  const { data } = await updateProfileApi(token, changes);
  const { profile_tagline } = changes;
  takeProfileChange({
    name: data.name,
    ...('profile_image' in data && { profile_image: data.profile_image }),
    ...(profile_tagline !== undefined && { profile_tagline }),
  });
  // All else that the server made of it. What is saved shows, whether or not it can be read again just now.
  void refreshProfile(true).catch(() => {});
}

/** Once for the page: a restored session is shown at once and brought up to date behind the screen. */
async function refreshAtBoot(pause = FIRST_PAUSE): Promise<void> {
  const { loading, token, workspaces, currentWorkspace } = getState();
  const isChoosing = workspaces.length > 0 && !currentWorkspace;
  if (bootRefreshDone || loading || !token || isChoosing) return;
  bootRefreshDone = true;
  console.log('🚀 [AUTH CONTEXT] Boot-time refresh: calling /employee/profile + /employee/workspace/list');
  try {
    await refreshProfile();
    console.log('✅ [AUTH CONTEXT] Boot-time refresh completed');
  } catch (error) {
    console.warn(
      '[AUTH CONTEXT] Boot-time profile refresh failed (cached data still in use):',
      (error as Error).message,
    );
    bootRefreshDone = false;
    // The object store's credentials come with the profile: without them there are no pictures and no uploads.
    setTimeout(() => refreshAtBoot(Math.min(2 * pause, LONGEST_PAUSE)), pause);
  }
}

/** Enters the workspace at the server and returns the session for it. */
async function enterWorkspace(token: string, companyId: number) {
  const { data } = await switchWorkspaceApi(token, { workspace_id: companyId });
  const workspace = workspaceOf(getState().workspaces, companyId);
  if (!workspace) throw new Error('Workspace not found');
  const profile = await getProfileApi(data.token).catch(() => undefined);
  if (!profile) throw new Error('Failed to fetch profile data after workspace switch');
  if (getState().token !== token) throw new Error(EXPIRED_TEXT);
  return { workspace, token: data.token, employee: employeeInWorkspace(data), profileData: profile.data };
}

async function switchWorkspace(companyId: number): Promise<void> {
  const { token } = getState();
  if (!token) {
    console.error('❌ Cannot switch workspace: No token available');
    throw new Error('No authentication token available');
  }
  const toName = workspaceOf(getState().workspaces, companyId)?.company.name || 'workspace';
  dispatch({ type: 'switching', toName });
  try {
    const { workspace, ...entered } = await enterWorkspace(token, companyId);
    const { pusherConfig, chatSettings, workspaces } = getState();
    dispatch({ type: 'pictureResolved', url: '' });
    setAuth({
      ...entered,
      pusherConfig: pusherConfig ?? undefined,
      chatSettings: chatSettings ?? undefined,
      workspaces,
      currentWorkspace: workspace,
    });
    dispatch({ type: 'switched' });
    fire('workspace:changed', { companyId, workspace });
  } catch (error) {
    dispatch({ type: 'switchFailed' });
    console.error('❌ [WORKSPACE] Failed to switch workspace:', error);
    throw error;
  }
}

/** Finds an address under which the employee's own picture can be shown. */
async function resolvePicture(): Promise<void> {
  const picture = () => getState().profileData?.employee?.profile_image;
  const asked = picture();
  let url = '';
  try {
    if (asked) {
      const { imageCache } = await import('../images/image-cache');
      url = imageCache.getCachedUrl(asked) || (await imageCache.getImageUrl(asked));
    }
  } catch (error) {
    console.error('❌ [AUTH CONTEXT] Failed to pre-generate profile image URL:', error);
  }
  if (picture() === asked && url !== getState().cachedProfileImageUrl)
    dispatch({ type: 'pictureResolved', url });
}

function noteProfileChange(): void {
  profileChanges++;
}

/** Begins the session of a page anew: the provider restores it from storage. */
export function createSession() {
  sessionStore.setState(RESTORING, true);
  refreshing = undefined;
  bootRefreshDone = false;
  return {
    getState,
    restore,
    refreshAtBoot,
    noteProfileChange,
    resolvePicture,
    setAuth,
    clearAuth,
    expire,
    refreshProfile,
    switchWorkspace,
  };
}
