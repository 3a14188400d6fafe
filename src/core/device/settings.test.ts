import { keyValue } from '../../platform/storage/keyValue';
import { StorageUtils } from './keyValue';
import {
  grantPrivacyConsent,
  hasPrivacyConsent,
  subscribeToPrivacyConsent,
} from './privacyConsent';
import { useSettingsStore } from './settings';

afterEach(() => jest.restoreAllMocks());

test('settings are kept on the device', async () => {
  useSettingsStore.getState().setThemeMode('dark');
  await useSettingsStore.persist.rehydrate();
  expect(await StorageUtils.getObject('app-settings')).toMatchObject({
    state: { themeMode: 'dark', soundEnabled: true },
  });
});

test.each([
  [0, 1],
  [7.4, 7],
  [7.5, 8],
  [250, 200],
])('automatic downloads up to %d MB are set to %d', (wanted, set) => {
  useSettingsStore.getState().setAutoDownloadMaxSizeMB(wanted);
  expect(useSettingsStore.getState().autoDownloadMaxSizeMB).toBe(set);
});

test('a broken store reads as empty and drops what is written', async () => {
  jest.spyOn(console, 'error').mockImplementation();
  jest.spyOn(keyValue, 'setItem').mockRejectedValue(new Error('full'));
  await StorageUtils.setString('draft', 'text');
  expect(await StorageUtils.getString('draft')).toBeNull();
  jest.restoreAllMocks();

  jest.spyOn(console, 'error').mockImplementation();
  await StorageUtils.setString('broken', 'no JSON');
  expect(await StorageUtils.getObject('broken')).toBeNull();
});

test('consent counts once it is stored, and is announced then', async () => {
  const heard = jest.fn();
  const unsubscribe = subscribeToPrivacyConsent(heard);
  await keyValue.setItem('@veyapp/privacy-consent', 'yes');
  expect(await hasPrivacyConsent()).toBe(false);

  jest.spyOn(keyValue, 'setItem').mockRejectedValueOnce(new Error('full'));
  await expect(grantPrivacyConsent()).rejects.toThrow('full');
  expect(heard).not.toHaveBeenCalled();

  await grantPrivacyConsent();
  expect(await hasPrivacyConsent()).toBe(true);
  unsubscribe();
  await grantPrivacyConsent();
  expect(heard).toHaveBeenCalledTimes(1);
});
