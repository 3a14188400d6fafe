import { NativeModules, Platform } from 'react-native';

/** What is in the picture: a price tag and a QR code, by the decoder's numbers. */
const found = [
  { format: 32, value: '6901234567892' },
  { format: 256, value: 'https://a.example/1' },
];

jest.mock('expo-camera', () => ({
  scanFromURLAsync: () => Promise.reject(new Error('no Google Play')),
}));

test('an Android phone without Google Play reads the QR code in a picture', async () => {
  Platform.OS = 'android';
  NativeModules.BarcodeScanning = { scan: async () => found };
  const { scanPicture } = jest.requireActual<typeof import('./codeReader')>('./codeReader');
  expect(await scanPicture('/photos/1.jpg')).toBe('https://a.example/1');
});
