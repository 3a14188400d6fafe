import { settingsFor } from '../../../server/browser/settings';

afterEach(() => {
  delete process.env.EXPO_PUBLIC_LOCAL_SERVICE;
});

test('one build setting gives a phone the addresses that the local service gives a browser', () => {
  process.env.EXPO_PUBLIC_LOCAL_SERVICE = '10.0.0.5:9085:9903';
  const { environment } = jest.requireActual<typeof import('./environment')>('./environment');
  expect(settingsFor('10.0.0.5:9085', 9903, { pushAppKey: '' })).toMatchObject(environment);
  expect(environment).toMatchObject({ tcpHost: '10.0.0.5', tcpPort: 9903 });
});
