import { type DownloadTask, File } from 'expo-file-system';
import { setActivity } from '../../../test/doubles/activity';
import { useFiles, WHAT_FILES_DO } from '../../../test/files';
import { files } from './files';

jest.mock('../system/activity', () => require('../../../test/doubles/activity'));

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
