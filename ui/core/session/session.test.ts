import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { listen } from '../events';
import { isWorkspaceSelectionInProgress, setWorkspaceSelectionInProgress } from '../request';
import { TYPING_MS } from '../window/after-typing';
import { INES, profile, Refused, serve, signedIn, workspace } from './fixtures';
import { createSession } from './session';
import type { AuthSession } from './types';

const tracking = {
  setToken: vi.fn(async () => ({ success: true })),
  setSettings: vi.fn(async () => ({ success: true })),
  setStorageSettings: vi.fn(async () => ({ success: true })),
};

const changed = vi.fn();
let stopListening: () => void;

const stored = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null');
const list = (...ids: number[]) => ({
  success: true,
  data: { workspaces: ids.map((workspace_id) => ({ workspace_id })) },
});

/** A page that has restored whatever local storage holds. */
function openPage() {
  const session = createSession();
  session.restore();
  return session;
}

beforeEach(() => {
  vi.stubGlobal('rivive', { tracking });
  stopListening = listen('workspace:changed', changed);
});

afterEach(() => {
  vi.useRealTimers();
  stopListening();
  vi.clearAllMocks();
  vi.unstubAllGlobals();
  localStorage.clear();
  sessionStorage.clear();
});

describe('setAuth', () => {
  it('keeps the session without the credentials of the object store, and hands them over', () => {
    const session = openPage();
    session.setAuth(signedIn(1));
    expect(session.getState()).toMatchObject({ loginCompleted: true, token: '1|first' });
    expect(session.getState().profileData?.storageSettings?.secret).toBe('secret-key');
    expect(JSON.stringify({ ...localStorage })).not.toMatch(/secret-key|access-key/);
    expect(stored('storageSettings')).toEqual({ type: 's3', bucket: 'bucket-1', region: 'r', endpoint: 'e' });

    expect(tracking.setToken).toHaveBeenCalledWith('1|first', '3');
    expect(tracking.setSettings).toHaveBeenCalledWith(
      expect.objectContaining({
        screenshot_quality: 60,
        shift_timezone: 'Europe/Oslo',
        enable_web_tracking: null,
      }),
    );
    expect(tracking.setStorageSettings).toHaveBeenCalledWith(
      expect.objectContaining({ secret: 'secret-key' }),
    );
  });

  it('takes away what the former session kept and the new one lacks', () => {
    const session = openPage();
    session.setAuth(
      signedIn(1, { pusherConfig: { app_key: 'k' }, chatSettings: { image_size_limit_mb: 1 } }),
    );
    session.setAuth({ token: '2|x', employee: { ...INES, company_id: 2 }, profileData: null });
    expect(Object.keys({ ...localStorage }).sort()).toEqual(['authToken', 'employee', 'profileData']);
  });

  it('holds a session without a chosen workspace as temporary', () => {
    const session = openPage();
    setWorkspaceSelectionInProgress(true);
    const workspaces = [workspace(1), workspace(2)];
    session.setAuth({ token: '9|x', employee: INES, profileData: null, workspaces });
    expect(session.getState()).toMatchObject({ token: '9|x', loginCompleted: false, currentWorkspace: null });
    expect(session.getState().workspaces).toBe(workspaces);
    expect(localStorage.getItem('profileData')).toBe('null');
    expect(tracking.setToken).toHaveBeenCalledWith('9|x', undefined);
    expect(tracking.setSettings).not.toHaveBeenCalled();
    expect(isWorkspaceSelectionInProgress()).toBe(true);

    session.setAuth(signedIn(1));
    expect(isWorkspaceSelectionInProgress()).toBe(false);
  });

  it('finds the current workspace by the profile where nothing had to be chosen', () => {
    const session = openPage();
    session.setAuth(signedIn(2, { currentWorkspace: null }));
    expect(session.getState()).toMatchObject({ loginCompleted: true, currentWorkspace: { workspace_id: 2 } });
  });

  it('refuses a session without a company and changes nothing', () => {
    const session = openPage();
    const nowhere: AuthSession = { token: '1|x', employee: INES, profileData: null };
    expect(() => session.setAuth(nowhere)).toThrow(
      'Invalid user profile: missing company_id. Please contact support.',
    );
    expect(localStorage.length).toBe(0);
    expect(session.getState().token).toBeNull();
  });
});

describe('restore', () => {
  it('brings a session back, and its credentials with the first refresh', async () => {
    openPage().setAuth(signedIn(1));
    vi.clearAllMocks();
    const sent = serve({ '/profile': { success: true, data: profile(1) }, '/workspace/list': list(1, 2) });
    const session = openPage();
    expect(session.getState()).toMatchObject({ loading: false, loginCompleted: true, token: '1|first' });
    expect(tracking.setToken).toHaveBeenCalledWith('1|first', '3');
    expect(tracking.setStorageSettings).not.toHaveBeenCalled();

    await session.refreshAtBoot();
    await session.refreshAtBoot();
    expect(sent.map(({ path }) => path)).toEqual(['/profile', '/workspace/list']);
    expect(tracking.setStorageSettings).toHaveBeenCalledTimes(1);
    expect(JSON.stringify({ ...localStorage })).not.toContain('secret-key');
  });

  it('asks again for the profile that it could not refresh', async () => {
    openPage().setAuth(signedIn(1));
    const answers = [new Refused(502)];
    serve({ '/profile': () => answers.shift() ?? { success: true, data: profile(1) } });
    vi.useFakeTimers();
    const session = openPage();
    const secret = () => session.getState().profileData?.storageSettings?.secret;
    await session.refreshAtBoot();
    expect(secret()).toBeUndefined();
    await vi.advanceTimersByTimeAsync(30_000);
    expect(secret()).toBe('secret-key');
  });

  it('finds the company of an employee who has none in the profile', () => {
    localStorage.setItem('authToken', '1|x');
    localStorage.setItem('employee', JSON.stringify(INES));
    localStorage.setItem('profileData', JSON.stringify(profile(12)));
    expect(openPage().getState().loginCompleted).toBe(true);
    expect(stored('employee').company_id).toBe(12);
  });

  it('does not take up a session whose employee cannot be read', () => {
    openPage().setAuth(signedIn(1));
    vi.clearAllMocks();
    localStorage.setItem('employee', '{');
    expect(openPage().getState()).toMatchObject({ token: '1|first', loginCompleted: false, loading: false });
    expect(tracking.setToken).not.toHaveBeenCalled();
  });

  it('asks for nothing while a workspace must be chosen', async () => {
    openPage().setAuth({ token: '9|x', employee: INES, profileData: null, workspaces: [workspace(1)] });
    const sent = serve({});
    const session = openPage();
    await session.refreshAtBoot();
    expect(session.getState().loginCompleted).toBe(false);
    expect(sent).toEqual([]);
  });
});

describe('refreshProfile', () => {
  it('asks once for two callers and does without the list', async () => {
    const session = openPage();
    session.setAuth(signedIn(1));
    const sent = serve({
      '/profile': { success: true, data: profile(1) },
      '/workspace/list': new Refused(500),
    });
    await Promise.all([session.refreshProfile(), session.refreshProfile()]);
    expect(sent).toHaveLength(2);
    expect(session.getState().workspaces).toHaveLength(2);
  });

  it('asks again when the employee has changed something meanwhile', async () => {
    const session = openPage();
    session.setAuth(signedIn(1));
    const named = (name: string) => ({ success: true, data: profile(1, { employee: { ...INES, name } }) });
    const answers = [named('Ines'), named('Ines Halvorsen-Pike')];
    serve({ '/profile': () => answers.shift(), '/workspace/list': list(1) });
    const running = session.refreshProfile();
    session.noteProfileChange();
    await running;
    expect(session.getState().employee?.name).toBe('Ines Halvorsen-Pike');
  });

  it('drops an answer that comes after the session has changed', async () => {
    const session = openPage();
    session.setAuth(signedIn(1));
    serve({ '/profile': { success: true, data: profile(1) }, '/workspace/list': list(1) });
    const late = session.refreshProfile();
    session.setAuth(signedIn(2));
    await late;
    expect(session.getState().profileData?.employee.company_id).toBe(2);
    expect(stored('profileData').employee.company_id).toBe(2);
  });
});

describe('switchWorkspace', () => {
  const entered = {
    success: true,
    data: {
      token: '2|new',
      user: { ...INES, workspace_user_id: 31 },
      workspace: { id: 2, name: 'Company 2' },
    },
  };

  it('enters the other workspace with its own token and tells every cache', async () => {
    const session = openPage();
    session.setAuth(signedIn(1, { pusherConfig: { app_key: 'k' } }));
    const sent = serve({ '/workspace/switch': entered, '/profile': { success: true, data: profile(2) } });
    const switching = session.switchWorkspace(2);
    expect(session.getState()).toMatchObject({ switchingWorkspace: true, switchingToName: 'Company 2' });
    await switching;
    expect(sent).toMatchObject([
      { path: '/workspace/switch', token: '1|first', body: { workspace_id: 2 } },
      { path: '/profile', token: '2|new' },
    ]);
    expect(session.getState()).toMatchObject({
      token: '2|new',
      employee: { company_id: 2, workspace_user_id: 31 },
      currentWorkspace: { workspace_id: 2 },
      pusherConfig: { app_key: 'k' },
      switchingWorkspace: false,
      workspaceVersion: 1,
    });
    expect(changed).toHaveBeenCalledExactlyOnceWith({
      companyId: 2,
      workspace: expect.objectContaining({ workspace_id: 2 }),
    });
  });

  it.each([
    [
      'the server refuses',
      2,
      { '/workspace/switch': new Refused(403, { message: 'Not yours' }) },
      'Not yours',
    ],
    ['the workspace is unknown', 7, { '/workspace/switch': entered }, 'Workspace not found'],
    [
      'the profile does not come',
      2,
      { '/workspace/switch': entered, '/profile': new Refused(401) },
      'Failed to fetch profile data after workspace switch',
    ],
  ])('leaves the session as it was when %s', async (_, id, answers, message) => {
    const session = openPage();
    session.setAuth(signedIn(1));
    serve(answers);
    await expect(session.switchWorkspace(id)).rejects.toThrow(message);
    expect(session.getState()).toMatchObject({
      token: '1|first',
      switchingWorkspace: false,
      workspaceVersion: 0,
    });
    expect(changed).not.toHaveBeenCalled();
  });

  it('does not revive a session that ended meanwhile', async () => {
    const session = openPage();
    session.setAuth(signedIn(1));
    serve({ '/workspace/switch': entered, '/profile': { success: true, data: profile(2) } });
    const switching = session.switchWorkspace(2);
    session.clearAuth();
    await expect(switching).rejects.toThrow();
    expect(session.getState().token).toBeNull();
    expect(localStorage.getItem('authToken')).toBeNull();
  });
});

describe('clearAuth', () => {
  it('signs off with the token that it then wipes, and keeps only what belongs to the device', () => {
    const sent = serve({});
    const session = openPage();
    session.setAuth(signedIn(1));
    localStorage.setItem('voriro_vazezoze_zu', 'true');
    localStorage.setItem('image_cache', '{}');
    sessionStorage.setItem('attendance_status', '{}');
    session.clearAuth();
    expect(sent).toEqual([{ method: 'POST', path: '/presence/offline', token: '1|first' }]);
    expect({ ...localStorage }).toEqual({ voriro_vazezoze_zu: 'true' });
    expect(sessionStorage.length).toBe(0);
    expect(session.getState()).toMatchObject({
      token: null,
      employee: null,
      workspaces: [],
      loginCompleted: false,
    });
    expect(changed).toHaveBeenCalledExactlyOnceWith(undefined);
  });

  it.each([
    ['the same employee', INES.email, true],
    ['somebody else', 'owen@tarnfield.test', false],
  ])('keeps how to notify, once the server has ended the session, for %s', (_, email, isKept) => {
    serve({});
    vi.stubGlobal('rivive', { tracking, auth: { endSession: async () => {} } });
    const session = openPage();
    session.setAuth(signedIn(1));
    localStorage.setItem('notification_choices', '{ "muteAll": true }');
    session.expire();
    expect(stored('notification_choices')).toEqual({ muteAll: true });
    session.setAuth(signedIn(1, { employee: { ...INES, email, company_id: 1 } }));
    expect(stored('notification_choices') !== null).toBe(isKept);
    localStorage.setItem('notification_choices', '{}');
    session.setAuth(signedIn(1, { employee: { ...INES, email, company_id: 1 } }));
    expect(stored('notification_choices')).toEqual({});
  });

  it('knows the employee until what was written in the last moment is kept', async () => {
    vi.stubGlobal('rivive', { tracking, auth: { endSession: async () => {} } });
    const session = openPage();
    session.setAuth(signedIn(1));
    const keep = vi.fn(() => session.getState().employee?.id);
    const stop = listen('screen:leaving', (leaving) => {
      leaving.hasWritten = true;
      queueMicrotask(keep);
    });
    session.expire();
    await Promise.resolve();
    stop();
    expect(keep).toHaveReturnedWith(INES.id);
    expect(session.getState()).toMatchObject({ token: null, hasExpired: true });
  });

  it('leaves the screen of an ended session to whoever is writing there, until they pause', () => {
    vi.useFakeTimers();
    vi.stubGlobal('rivive', { tracking, auth: { endSession: async () => {} } });
    const session = openPage();
    session.setAuth(signedIn(1));
    const field = document.body.appendChild(document.createElement('textarea'));
    const type = () => field.dispatchEvent(new InputEvent('input', { bubbles: true }));
    type();
    session.expire();
    for (let letter = 0; letter < 20; letter++) {
      vi.advanceTimersByTime(150);
      type();
    }
    expect(session.getState().token).not.toBeNull();
    vi.advanceTimersByTime(TYPING_MS);
    expect(session.getState()).toMatchObject({ token: null, hasExpired: true });
    field.remove();
    vi.useRealTimers();
  });
});
