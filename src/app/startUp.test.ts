import { useAuthStore } from '../auth/authStore';
import { getNsfwGateConfig, initNsfwGateConfig } from '../media/moderation/setting';
import { webApi } from '../media/moderation/webApi';
import { sqliteService } from '../storage';
import { fileCacheManager } from '../storage/fileCache/fileCacheManager';
import { startUp } from './startUp';

afterAll(() => sqliteService.deleteDatabase());

test('a start before the sign-in does not spend the one question for the moderation setting', async () => {
  jest.spyOn(console, 'debug').mockImplementation();
  jest.spyOn(fileCacheManager, 'init').mockResolvedValue();
  jest.spyOn(webApi, 'getWebConfigList').mockImplementation(async () => {
    if (!useAuthStore.getState().isAuthenticated) throw new Error('not signed in');
    return [{ name: 'NSFW_GATE_SETTING', value: '{"enabled":true,"threshold":0.5}' }];
  });
  await startUp();
  await new Promise(setImmediate);
  useAuthStore.getState().setSession({ id: '1' }, {});
  await startUp();
  await initNsfwGateConfig();
  expect(getNsfwGateConfig().threshold).toBe(0.5);
});
