/** The life of a session, against the service. */

import { setTimeout as wait } from 'node:timers/promises';
import { waitFor } from '@testing-library/react-native';
import { companiesOf } from '../../server/accounts/companies';
import { type Service, startService } from '../../server/service';
import { deferred } from '../core/async/deferred';
import { grantPrivacyConsent } from '../core/device/privacyConsent';
import { pushService } from '../core/device/push';
import { showAlert } from '../platform/dialogs/alert';
import { pushSdk } from '../platform/network/push';
import { keyValue } from '../platform/storage/keyValue';
import { secureStore } from '../platform/storage/secureStore';
import { environment } from '../platform/system/environment';
import { groupDAO, messageOutboxDAO, sqliteService, userDAO } from '../storage';
import { authApi } from './authApi';
import { useAuthStore } from './authStore';
import { completeAuthentication } from './completeAuthentication';
import { refreshUserProfile, updateOwnProfile } from './profile';
import {
  authSessionManager,
  createAuthSessionManager,
  InvalidSessionError,
} from './sessionManager';
import { clearLocalAuth, flushPendingLocalAuthCleanup, registerSignOutStep } from './signOut';
import { keepSignOut, keepTellingSignOuts } from './untoldSignOuts';
import { getCloudTenantId } from './workspace/cloudTenant';
import { atCompany, PERSONAL_SPACE } from './workspace/currentWorkspace';
import { fetchSaaSToken, switchToPersonal } from './workspace/workspace';

jest.mock('../platform/dialogs/alert');

const ZHANG_WEI = '13800000001';
const LI_NA = '13800000002';
const WANG_FANG = '13800000003';

let service: Service;
let requests: string[];

beforeAll(async () => {
  jest.spyOn(console, 'debug').mockImplementation();
  jest.spyOn(console, 'warn').mockImplementation();
  service = await startService();
  Object.assign(environment, service.settings);
  await sqliteService.init();
  await grantPrivacyConsent();
});
afterAll(async () => {
  await sqliteService.close();
  await service.stop();
});

beforeEach(() => {
  requests = [];
  service.faults.onRequest(({ path }) => {
    requests.push(path);
    return undefined;
  });
});
afterEach(async () => {
  service.faults.clear();
  await clearLocalAuth();
});

const session = () => useAuthStore.getState();

const logIn = (phone = ZHANG_WEI) =>
  authApi.login({ phone, password: 'demo1234', registerId: '', channelId: 1 });

const signIn = async (phone?: string) => completeAuthentication(await logIn(phone));

async function untilAllSignOutsAreTold() {
  const isUntold = async () =>
    !requests.includes('/api/auth/logout') || (await secureStore.get('veyapp.auth.signouts'));
  while (await isUntold()) await wait(5);
}

/** The request is made, but its answer is handed on only when the test says so. */
function holdAnswer(...paths: string[]): () => void {
  const released = deferred();
  const { fetch } = globalThis;
  const held = jest.spyOn(globalThis, 'fetch').mockImplementation(async (url, request) => {
    const reply = await fetch(url, request);
    if (paths.some(path => String(url).includes(path))) await released.promise;
    return reply;
  });
  return () => {
    held.mockRestore();
    released.resolve();
  };
}

/** As if the access token had no more time left than this. */
const leave = (milliseconds: number) =>
  useAuthStore.setState({ accessTokenExpiresAt: Date.now() + milliseconds });

describe('signing in', () => {
  test('gives the profile, the company and a stored session', async () => {
    const profile = await signIn();
    expect(profile).toMatchObject({ nickname: '张伟', username: profile.id });
    expect(session()).toMatchObject({
      isAuthenticated: true,
      workspace: { mode: 'ENTERPRISE', companyId: '1', tenantId: '1001' },
    });
    expect(await userDAO.getCurrentUser()).toMatchObject({ id: profile.id, nickname: '张伟' });
    expect((await secureStore.get('veyapp.auth.session'))?.secret).toContain(profile.id);
  });

  test('shows only when the session is stored: the app may end in that instant', async () => {
    const { set } = secureStore;
    let stored = '';
    const slowStore = jest.spyOn(secureStore, 'set').mockImplementation(async (...credential) => {
      await wait(20);
      await set(...credential);
      stored = credential[2];
    });
    const shown = new Promise<string>(resolve => {
      useAuthStore.subscribe(({ isAuthenticated }) => isAuthenticated && resolve(stored));
    });
    const { id } = await signIn().finally(() => slowStore.mockRestore());
    expect(JSON.parse(await shown).state).toMatchObject({ isAuthenticated: true, user: { id } });
  });

  test('keeps the tokens that the profile request had to renew', async () => {
    const { accessTokenExpiresAt, ...reply } = await logIn();
    await completeAuthentication(reply);
    expect(requests).toContain('/api/auth/refresh');
    expect(session().refreshToken).not.toBe(reply.refreshToken);
    await expect(authSessionManager.refresh()).resolves.toBeDefined();
  });

  test('fails whole when the profile does not come, also on the server', async () => {
    service.faults.onRequest(({ path }) =>
      path === '/api/user/getUserDetail' ? { status: 500, body: { message: '维护中' } } : undefined,
    );
    jest.spyOn(console, 'error').mockImplementationOnce(() => {});
    const reply = await logIn();
    await expect(completeAuthentication(reply)).rejects.toThrow('维护中');
    expect(session()).toMatchObject({ isAuthenticated: false, refreshToken: null });
    await untilAllSignOutsAreTold();
    expect(service.context.accounts.sessionOf(String(reply.accessToken))).toBeUndefined();
  });

  test('once more, as after a change of password, keeps the list of companies', async () => {
    await signIn();
    await signIn();
    expect(session().companies).toMatchObject([{ name: '澄语科技' }]);
  });
});

describe('staying signed in', () => {
  test('a due token is renewed once for all who ask', async () => {
    await signIn();
    leave(120_000);
    requests = [];
    const tokens = await Promise.all(
      Array.from({ length: 10 }, () => authSessionManager.getValidAccessToken()),
    );
    expect(new Set(tokens)).toEqual(new Set([session().accessToken]));
    expect(requests).toEqual(['/api/auth/refresh']);

    const justInTime = (session().accessTokenExpiresAt ?? 0) - 120_001;
    await createAuthSessionManager({ now: () => justInTime }).getValidAccessToken();
    expect(requests).toHaveLength(1);
  });

  test('on a phone whose clock is fast a token is not renewed for each request', async () => {
    await signIn();
    let ahead = 3 * 3_600_000;
    const manager = createAuthSessionManager({ now: () => Date.now() + ahead });
    const renewals = async () => {
      for (let request = 0; request < 3; request += 1) await manager.getValidAccessToken();
      return requests.filter(path => path === '/api/auth/refresh').length;
    };
    expect(await renewals()).toBe(1);
    ahead += 3_600_000;
    expect(await renewals()).toBe(2);
  });

  test.each([
    [{ workspaceMode: 'ENTERPRISE' }, atCompany({ saasToken: 's', tenantId: '7', companyId: '8' })],
    // Both at once was possible.
    [{ workspaceMode: 'PERSONAL' }, PERSONAL_SPACE],
  ])('a session that an older version has stored with %j opens', async (mode, workspace) => {
    const place = { saasToken: 's', tenantId: '7', companyId: '8', ...mode };
    const state = { refreshToken: 'r', user: { id: 42 }, ...place };
    const stored = JSON.stringify({ state, version: 0 });
    await secureStore.set('veyapp.auth.session', 'veyapp', stored);
    await useAuthStore.persist.rehydrate();
    expect(session()).toMatchObject({ refreshToken: 'r', workspace });
    expect(getCloudTenantId()).toBe(workspace.tenantId ?? '-42');
  });

  test('a session that the server ended is cleared, once, with everything of the account', async () => {
    await signIn();
    const clearFriends = jest.fn();
    registerSignOutStep('好友', clearFriends);
    useAuthStore.setState({ refreshToken: 'spent' });
    await expect(authSessionManager.refresh()).rejects.toThrow(InvalidSessionError);
    expect(clearFriends).toHaveBeenCalledTimes(1);
    expect(session()).toMatchObject({ isAuthenticated: false, user: null, refreshToken: null });
    expect(await secureStore.get('veyapp.auth.session')).toBeNull();
  });

  test('a request that meets a session which is being replaced waits for the new one', async () => {
    await signIn();
    useAuthStore.setState({ refreshToken: 'ended' });
    const clearFriends = jest.fn();
    registerSignOutStep('好友', clearFriends);
    const asking = authSessionManager.getValidAccessToken({ force: true });
    await authSessionManager.replaceSession(async () => {
      while (!requests.includes('/api/auth/refresh')) await wait(5);
      await signIn();
    });
    expect(await asking).toBe(session().accessToken);
    expect(clearFriends).not.toHaveBeenCalled();
  });

  test('at start an incomplete session is cleared; without a server a due one stays', async () => {
    await signIn();
    leave(0);
    service.faults.onRequest(() => ({ status: 502, body: 'bad gateway' }));
    await authSessionManager.bootstrap();
    expect(session()).toMatchObject({ isAuthenticated: true, _bootstrapComplete: true });

    useAuthStore.setState({ refreshTokenExpiresAt: null });
    await authSessionManager.bootstrap();
    expect(session().isAuthenticated).toBe(false);
  });

  test('who installs the app anew on an iPhone, which keeps the session, signs in themselves', async () => {
    await signIn();
    await keyValue.clear();
    await authSessionManager.bootstrap();
    expect(session().isAuthenticated).toBe(false);
    await grantPrivacyConsent();
  });

  test('at start a session is cleared that was being signed out when the app was closed', async () => {
    await signIn();
    await keepSignOut({ refreshToken: session().refreshToken ?? '', registerId: '' });
    await authSessionManager.bootstrap();
    expect(session().isAuthenticated).toBe(false);
  });

  test('nobody gets the tokens of whoever signed out meanwhile', async () => {
    await signIn();
    const release = holdAnswer('/auth/refresh');
    const late = authSessionManager.refresh();
    await clearLocalAuth();
    const liNa = await signIn(LI_NA);
    const held = session().accessToken;
    release();
    await late;
    expect(session()).toMatchObject({ user: { id: liNa.id }, accessToken: held });
  });
});

describe('companies', () => {
  test('a switch waits for a renewal under way, and both count', async () => {
    await signIn();
    const renewal = authSessionManager.refresh();
    await switchToPersonal();
    await renewal;
    expect(session().workspace).toEqual(PERSONAL_SPACE);

    await fetchSaaSToken({ companyId: '1' });
    expect(session()).toMatchObject({
      workspace: { mode: 'ENTERPRISE', companyId: '1' },
      companies: [{ name: '澄语科技' }],
    });
    await expect(fetchSaaSToken({ companyId: '99' })).rejects.toThrow('你不是该企业的成员');
    expect(session()).toMatchObject({ isAuthenticated: true, workspace: { companyId: '1' } });
  });

  test('one that can not be read breaks neither the others nor what is stored', async () => {
    const data = [null, { name: '无编号' }, { id: 7, name: {} }, { id: 8, name: '云帆设计' }];
    service.faults.onRequest(({ path }) =>
      path.endsWith('/vey/current') ? { status: 200, body: { code: 200, data } } : undefined,
    );
    await signIn();
    await fetchSaaSToken();
    expect(session().companies).toEqual([
      { id: '7', name: '' },
      { id: '8', name: '云帆设计' },
    ]);
  });

  test('answers for an earlier user or company are dropped', async () => {
    await signIn();
    const release = holdAnswer('/vey/getToken', '/user/getUserDetail');
    const token = fetchSaaSToken({ force: true });
    const profile = refreshUserProfile();
    await switchToPersonal();
    release();
    await token;
    expect(await profile).toBeNull();
    expect(session().workspace).toEqual(PERSONAL_SPACE);
  });

  test('who is dismissed from one company is told once, and keeps the one they own', async () => {
    const companies = companiesOf(service.context);
    const wangFang = service.context.accounts.byPhone(WANG_FANG);
    const member = wangFang && companies.member(1001, wangFang.id);
    if (!member) throw new Error('王芳 works at the first company');
    companies.create('云帆设计', wangFang);
    await signIn(WANG_FANG);
    await fetchSaaSToken();
    companies.remove(member);
    leave(0);
    await fetchSaaSToken({ force: true });
    await authSessionManager.refresh();
    expect(session()).toMatchObject({
      workspace: PERSONAL_SPACE,
      companies: [{ name: '云帆设计' }],
    });
    expect(jest.mocked(showAlert).mock.calls).toEqual([
      ['提示', '你已不是「澄语科技」的成员，已切换到个人空间'],
    ]);
  });
});

describe('signing out', () => {
  test('does not wait for the server, and clears this device also when that fails', async () => {
    await signIn();
    const { set } = secureStore;
    const slowStore = jest.spyOn(secureStore, 'set').mockImplementation(async (...credential) => {
      await wait(20);
      await set(...credential);
    });
    const release = holdAnswer('/auth/logout');
    const leaving = authSessionManager.logout();
    while (session().isAuthenticated) await wait(5);
    // Should the app be closed now, the next start tells the server.
    expect(await secureStore.get('veyapp.auth.signouts')).not.toBeNull();
    release();
    await leaving.finally(() => slowStore.mockRestore());
    expect(requests).toContain('/api/auth/logout');

    await signIn();
    service.faults.onRequest(() => ({ status: 500, body: {} }));
    await expect(authSessionManager.logout()).rejects.toThrow();
    expect(session().isAuthenticated).toBe(false);
  });

  test('without a server shows no more notifications, and tells it later', async () => {
    await pushService.initialize({ appKey: 'key', channel: 'test', production: false });
    const [stop, resume] = [jest.spyOn(pushSdk, 'stopPush'), jest.spyOn(pushSdk, 'resumePush')];
    const clear = jest.spyOn(pushSdk, 'clearAllNotifications');
    await signIn();
    const token = session().accessToken ?? '';
    const mend = service.faults.onRequest(() => ({ status: 502, body: 'bad gateway' }));
    await expect(authSessionManager.logout()).rejects.toThrow();
    expect([stop.mock.calls.length, resume.mock.calls.length]).toEqual([1, 1]);
    const [cleared, stopped] = [clear, stop].map(call => Number(call.mock.invocationCallOrder[0]));
    expect(cleared).toBeLessThan(Number(stopped));
    expect(service.context.accounts.sessionOf(token)).toBeDefined();

    mend();
    keepTellingSignOuts()();
    await untilAllSignOutsAreTold();
    expect(service.context.accounts.sessionOf(token)).toBeUndefined();
  });

  test('that the server refuses holds up no other', async () => {
    const { accessToken, refreshToken } = await logIn();
    await keepSignOut({ refreshToken: 'unknown by now', registerId: '' });
    await keepSignOut({ refreshToken: String(refreshToken), registerId: '' });
    requests = [];
    service.faults.onRequest(() => (requests.length === 1 ? { status: 401, body: {} } : undefined));
    keepTellingSignOuts()();
    await waitFor(() =>
      expect(service.context.accounts.sessionOf(String(accessToken))).toBeUndefined(),
    );
    keepTellingSignOuts()();
    await untilAllSignOutsAreTold();
  });

  test('of a session that the server has ended already is told once', async () => {
    await signIn();
    service.faults.onRequest(({ path }) =>
      path === '/api/auth/logout' ? { status: 401, body: { code: '000100' } } : undefined,
    );
    await authSessionManager.logout();
    expect(await secureStore.get('veyapp.auth.signouts')).toBeNull();
  });

  test('an answer that comes while the tables are emptied is not stored', async () => {
    await signIn();
    const release = holdAnswer('/user/getUserDetail');
    const late = refreshUserProfile();
    jest.spyOn(messageOutboxDAO, 'clear').mockImplementationOnce(async () => {
      release();
      await late;
    });
    await clearLocalAuth();
    expect(await userDAO.getCurrentUser()).toBeNull();
  });

  test('with the database closed its tables are emptied once it opens', async () => {
    await signIn();
    await sqliteService.close();
    await clearLocalAuth();
    await sqliteService.init();
    expect(await userDAO.getCurrentUser()).not.toBeNull();
    await flushPendingLocalAuthCleanup();
    expect(await userDAO.getCurrentUser()).toBeNull();
  });

  test('a table that could not be emptied is emptied later, and only that one', async () => {
    await signIn();
    await messageOutboxDAO.enqueue({ type: 2, dataContent: '{}', fp: 'fp-1', QoS: true });
    jest.spyOn(messageOutboxDAO, 'clear').mockRejectedValueOnce(new Error('disk'));
    const clearGroups = jest.spyOn(groupDAO, 'deleteAll');
    await clearLocalAuth();
    expect(clearGroups).toHaveBeenCalledTimes(1);
    expect(await messageOutboxDAO.listOrdered()).toHaveLength(1);

    await flushPendingLocalAuthCleanup();
    expect(await messageOutboxDAO.listOrdered()).toHaveLength(0);
    expect(clearGroups).toHaveBeenCalledTimes(1);
    expect(await keyValue.getItem('pending-account-cleanup')).toBeNull();
  });
});

test('an edit of the own details also reaches the row that the next start reads', async () => {
  await signIn();
  await updateOwnProfile({ nickname: '小张' });
  expect(session().user?.nickname).toBe('小张');
  expect(await userDAO.getCurrentUser()).toMatchObject({ nickname: '小张' });
});
