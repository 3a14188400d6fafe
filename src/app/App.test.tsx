/** The whole app, once as Android runs it and once as an iPhone does. */
import { setTimeout as wait } from 'node:timers/promises';
import { act, fireEvent, render, screen, userEvent } from '@testing-library/react-native';
import { NativeModules, Platform } from 'react-native';
import { seededParams } from '../../e2e/support/seededParams';
import { PASSWORD } from '../../server/seed';
import { type Service, startService } from '../../server/service';
import '../../test/doubles/transfers';
import { files } from '../platform/storage/files';
import { environment } from '../platform/system/environment';

const PHONE = '13800000001';
const FAILURE = /页面出错了|不存在|网络错误|(加载|打开|获取)失败/;
/** Milliseconds that a screen may go on fetching before the next one opens. */
const PATIENCE = 2000;

jest.mock('./idle', () => ({ whenIdle: () => () => {}, preloadWhenIdle: () => () => {} }));

// What a phone's compiled half does, as far as opening a screen takes it.
jest.mock(
  'react-native-safe-area-context',
  () => jest.requireActual('react-native-safe-area-context/jest/mock').default,
);
jest.mock('../platform/network/reachability', () => ({
  reachability: { subscribe: () => () => {} },
}));
jest.mock('../platform/privacy/addressBook', () => ({
  addressBook: { access: async () => 'granted', read: async () => [] },
}));
jest.mock('../platform/pages/LeafletMap', () => () => null);
jest.mock('../storage/fileCache/thumbnail', () => ({ writeThumbnail: async () => {} }));
for (const picker of ['DatePicker', 'TimePicker', 'MaterialDatePicker', 'MaterialTimePicker']) {
  NativeModules[`RNC${picker}`] = {};
}
NativeModules.RNCWebViewModule = {};
Object.defineProperty(NativeModules, 'ImageLoader', {
  value: { getSize: async () => (Platform.OS === 'ios' ? [3, 2] : { width: 3, height: 2 }) },
});

interface Navigator {
  getRootState(): { routeNames: string[] };
  navigate(name: string, params?: object): void;
  resetRoot(state: object): void;
}

let service: Service;
const downloads = jest.spyOn(files, 'download');

beforeAll(async () => {
  for (const level of ['debug', 'warn'] as const) jest.spyOn(console, level).mockImplementation();
  service = await startService({ seed: 'people and conversations' });
  // The connection reads its address when it is loaded: whatever uses that is imported later.
  Object.assign(environment, service.settings);
});
afterAll(async () => {
  // The last screens' pictures are still on their way, and each makes room for the next.
  for (const { value } of downloads.mock.results) {
    await value;
    await wait(100);
  }
  const { clearLocalAuth } = await import('../auth/signOut');
  await clearLocalAuth();
  await service.stop();
});

test('the app starts, signs in and opens every screen', async () => {
  const errors = jest.spyOn(console, 'error').mockImplementation();
  const container = jest.spyOn(await import('../core/navigation/navigation'), 'setNavigationRef');
  const { queryClient } = await import('../core/query/queryClient');
  const seeded = seededParams(service, { url: () => service.httpUrl });

  async function openAll(more = {}): Promise<string[]> {
    const navigator = container.mock.calls.findLast(([ref]) => ref)?.[0] as unknown as Navigator;
    const home = navigator.getRootState();
    const faults: string[] = [];
    for (const name of home.routeNames) {
      const params = name === 'MainTabs' ? undefined : { ...seeded(name), ...more };
      await act(async () => {
        const start = Date.now();
        navigator.navigate(name, params);
        do await wait(5);
        while (queryClient.isFetching() > 0 && Date.now() - start < PATIENCE);
      });
      const shown = screen.queryAllByText(FAILURE).map(({ children }) => children.join(''));
      const logged = errors.mock.calls.splice(0).map(([text, error]) => `${text} ${error}`);
      faults.push(...[...shown, ...logged].map(fault => `${name}: ${fault}`));
      await act(async () => navigator.resetRoot(home));
    }
    return faults;
  }

  // No screen is left before its code has come.
  const { routes } = await import('./routes');
  const { signinRoutes } = await import('../signin/routes');
  for (const { load } of Object.values({ ...routes, ...signinRoutes })) await load();

  const { App } = await import('./App');
  await render(<App />);
  await userEvent.press(await screen.findByRole('button', { name: '同意并继续' }));
  await screen.findByText('密码登录');
  expect(await openAll({ phone: PHONE })).toEqual([]);

  await userEvent.press(screen.getByText('密码登录'));
  await fireEvent.changeText(screen.getByLabelText('手机号'), PHONE);
  await fireEvent.changeText(screen.getByLabelText('密码'), PASSWORD);
  await userEvent.press(screen.getByRole('checkbox'));
  await userEvent.press(screen.getByRole('button', { name: '登录' }));
  await screen.findByText('通讯录');
  expect(await openAll()).toEqual([]);
}, 300_000);
