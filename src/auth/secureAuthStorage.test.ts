import { secureStore } from '../platform/storage/secureStore';
import { secureAuthStorage } from './secureAuthStorage';

interface State {
  token: string | null;
}
const SERVICE = 'veyapp.auth.session';
const kept = (token: string | null) => ({ state: { token }, version: 0 });
const open = () => secureAuthStorage<State>(({ token }) => token !== null);

afterEach(() => jest.restoreAllMocks());

test('a cleared session stays cleared, however slow its last write was', async () => {
  const { set } = secureStore;
  jest.spyOn(secureStore, 'set').mockImplementationOnce(async (...credential) => {
    await new Promise(resolve => setTimeout(resolve, 20));
    await set(...credential);
  });
  const storage = open();
  storage.setItem('', kept('a'));
  await storage.setItem('', kept(null));
  expect(await secureStore.get(SERVICE)).toBeNull();
});

test('a session that could not be read is still there at the next start', async () => {
  await open().setItem('', kept('a'));
  jest.spyOn(secureStore, 'get').mockRejectedValueOnce(new Error('locked'));
  const storage = open();
  await expect(storage.getItem()).rejects.toThrow('locked');
  await storage.setItem('', kept(null));
  expect(await open().getItem()).toEqual(kept('a'));
});
