import { type DownloadTask, File } from 'expo-file-system';
import { Platform } from 'react-native';
import { setActivity } from '../../../test/doubles/activity';
import { useFiles, WHAT_FILES_DO } from '../../../test/files';
import { files } from './files';

jest.mock('../system/activity', () => require('../../../test/doubles/activity'));

afterEach(() => jest.restoreAllMocks());

test('files are written, read, moved and removed', async () => {
  expect(await useFiles(files)).toEqual(WHAT_FILES_DO);
});

test('a file is fetched whose address holds a name as it was written', async () => {
  const fetched = jest.spyOn(File, 'downloadFileAsync').mockRejectedValue(new Error());
  await files.download('https://a.cn/a b%20c%.pdf?d=%2B', '/a.pdf').catch(() => {});
  expect(fetched.mock.lastCall?.[0]).toBe('https://a.cn/a%20b%20c%25.pdf?d=%2B');
});

test('a download that an iPhone cuts off behind another app is finished by the system', async () => {
  const cutOff = new Error('The network connection was lost.');
  jest.spyOn(File, 'downloadFileAsync').mockRejectedValue(cutOff);
  File.createDownloadTask = (_, place) => {
    const downloadAsync = async () => files.writeText(place.uri, 'whole');
    return { downloadAsync, cancel() {} } as unknown as DownloadTask;
  };
  const path = `${files.cacheDirectory}/film`;

  for (const states of [[], ['inactive', 'active'], ['background']] as const) {
    const staying = files.download('https://a.cn/film', path);
    states.forEach(setActivity);
    await expect(staying).rejects.toBe(cutOff);
  }
  const leaving = files.download('https://a.cn/film', path);
  // What begins only in the background waits for as long as the system likes.
  setActivity('inactive');
  setActivity('background');
  await leaving;
  expect(await files.readText(path)).toBe('whole');
  expect(await files.list(files.temporaryDirectory)).toEqual([]);
});

test('a download on Android outlasts a silence, and ends when it is cancelled', async () => {
  jest.replaceProperty(Platform, 'OS', 'android');
  jest.spyOn(File, 'downloadFileAsync').mockRejectedValue(new Error('timeout'));
  const path = `${files.cacheDirectory}/film`;
  const playTask = (downloadAsync: (place: string) => Promise<void>) => {
    File.createDownloadTask = (_, place) =>
      ({ downloadAsync: () => downloadAsync(place.uri) }) as unknown as DownloadTask;
  };

  playTask(place => files.writeText(place, 'whole'));
  await files.download('https://a.cn/film', path);
  expect(await files.readText(path)).toBe('whole');

  playTask(() => new Promise(() => {}));
  const control = new AbortController();
  const cancelled = files.download('https://a.cn/film', path, control);
  control.abort();
  await expect(cancelled).rejects.toThrow();
});
