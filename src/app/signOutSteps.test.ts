import { clearLocalAuth } from '../auth/signOut';
import { newExportPath } from '../enterprise/customers/exportedFiles';
import { files } from '../platform/storage/files';
import { keyValue } from '../platform/storage/keyValue';
import { registerDeviceSteps } from './signOutSteps';

test('a sign-out removes what features of an earlier run left, and nothing of the device', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  const [exported, cached] = [newExportPath(), `${files.documentDirectory}/VeyAppCache/a.xlsx`];
  for (const path of [exported, cached]) await files.writeText(path, 'rows');
  for (const key of ['friend-storage', 'app-settings']) await keyValue.setItem(key, '{}');

  registerDeviceSteps();
  await clearLocalAuth();
  expect([await files.exists(exported), await files.exists(cached)]).toEqual([false, true]);
  expect(await keyValue.getItem('friend-storage')).toBeNull();
  expect(await keyValue.getItem('app-settings')).toBe('{}');
});
