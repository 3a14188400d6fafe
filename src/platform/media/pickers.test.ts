import { getDocumentAsync } from 'expo-document-picker';
import { launchCameraAsync } from 'expo-image-picker';
import { files } from '../storage/files';
import { pickers } from './pickers';

jest.mock('expo-document-picker', () => ({ getDocumentAsync: jest.fn() }));
jest.mock('expo-image-picker', () => ({
  ...jest.requireActual('expo-image-picker'),
  getPendingResultAsync: async () => null,
  launchCameraAsync: jest.fn(),
}));

test('a photo is found behind whose camera the system has ended the app', async () => {
  const folder = `${files.cacheDirectory}/ImagePicker`;
  await files.writeText(`${folder}/earlier.jpeg`, 'a photo');
  await new Promise(resolve => setTimeout(resolve, 20));
  jest.mocked(launchCameraAsync).mockResolvedValueOnce({ canceled: true, assets: null });
  await pickers.fromCamera();
  expect(await pickers.left()).toEqual([]);

  const isOpen = new Promise<void>(resolve => {
    jest.mocked(launchCameraAsync).mockImplementationOnce(() => {
      resolve();
      return new Promise(() => {});
    });
  });
  void pickers.fromCamera();
  await isOpen;
  await files.writeText(`${folder}/refused.jpeg`, '');
  await files.writeText(`${folder}/taken.jpeg`, 'a photo');
  expect(await pickers.left()).toEqual([{ path: `${folder}/taken.jpeg`, mimeType: 'image/jpeg' }]);
  expect(await pickers.left()).toEqual([]);
});

test('a picked document keeps its name, under which other apps will show it', async () => {
  const names = ['报价 50%.XLSX', 'README'];
  const assets = names.map((name, place) => ({
    uri: `${files.cacheDirectory}/DocumentPicker/${place}.`,
    name,
    lastModified: 0,
  }));
  for (const { uri, name } of assets) await files.writeText(uri, name);
  jest.mocked(getDocumentAsync).mockResolvedValue({ canceled: false, assets });

  const [table, text] = await pickers.documents({ multiple: true });
  expect(table?.path).toMatch(/\/报价 50_\.XLSX$/);
  expect(text?.path).toMatch(/\/README$/);
  expect(await files.readText(table?.path ?? '')).toBe(names[0]);
});
