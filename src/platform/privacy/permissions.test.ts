import { PermissionsAndroid, Platform } from 'react-native';
import type { PermissionName } from './permissions.types';

jest.mock('expo-image-picker', () => {
  const refuse = async () => ({ granted: false });
  return { getCameraPermissionsAsync: refuse, requestCameraPermissionsAsync: refuse };
});

/** Android, where the person grants just this. */
function systemThatGrants(granted: string) {
  Platform.OS = 'android';
  const isGranted = (name: string) => name === `android.permission.${granted}`;
  jest.spyOn(PermissionsAndroid, 'check').mockImplementation(async name => isGranted(name));
  return jest
    .spyOn(PermissionsAndroid, 'requestMultiple')
    .mockImplementation(
      async names =>
        Object.fromEntries(
          names.map(name => [name, isGranted(name) ? 'granted' : 'denied']),
        ) as never,
    );
}

test.each<[string, PermissionName[], string, boolean]>([
  ['a rough position', ['ACCESS_FINE_LOCATION'], 'ACCESS_COARSE_LOCATION', false],
  [
    'some photos',
    ['READ_MEDIA_IMAGES', 'READ_MEDIA_VIDEO'],
    'READ_MEDIA_VISUAL_USER_SELECTED',
    true,
  ],
])('who grants %s has answered', async (_, wanted, granted, forGood) => {
  const ask = systemThatGrants(granted);
  const { permissions } = jest.requireActual<typeof import('./permissions')>('./permissions');
  const answers = await permissions.requestMultiple(wanted);
  expect(Object.values(answers)).toEqual(wanted.map(() => 'granted'));
  expect(ask.mock.lastCall?.[0]).toContain(`android.permission.${granted}`);
  expect(await permissions.check(wanted[0] as PermissionName)).toBe(forGood);
});

test('a camera that an iPhone refuses does not pass for allowed', () =>
  jest.isolateModulesAsync(async () => {
    const { permissions } = jest.requireActual<typeof import('./permissions')>('./permissions');
    expect(await permissions.check('CAMERA')).toBe(false);
    const answers = await permissions.requestMultiple(['CAMERA', 'READ_CONTACTS']);
    expect(answers).toEqual({ CAMERA: 'denied', READ_CONTACTS: 'granted' });
  }));
