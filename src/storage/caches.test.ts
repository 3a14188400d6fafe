import { sqliteService } from './database/sqliteService';
import { DownloadStatus, FileCacheType, fileCacheDAO } from './fileCache/fileCacheDAO';
import { messageOutboxDAO } from './messages/messageOutboxDAO';
import { userDAO } from './people/userDAO';

beforeEach(() => sqliteService.init());
afterEach(() => sqliteService.deleteDatabase());

test('packets keep their order when the clock is set back, and when they are stored again', async () => {
  const packet = (fp: string, dataContent = '') => ({ type: 2, fp, dataContent });
  const clock = jest.spyOn(Date, 'now');
  for (const [fp, time] of Object.entries({ b: 2000, c: 1000, a: 1000 })) {
    clock.mockReturnValue(time);
    await messageOutboxDAO.enqueue(packet(fp));
  }
  clock.mockRestore();
  await messageOutboxDAO.markAttempt('b', 3000);
  await messageOutboxDAO.enqueue(packet('b', 'changed'));

  const entries = await messageOutboxDAO.listOrdered();
  expect(entries.map(entry => entry.fingerPrint)).toEqual(['b', 'c', 'a']);
  expect(entries[0]).toEqual({
    fingerPrint: 'b',
    protocol: packet('b', 'changed'),
    createdAt: 2000,
    attemptCount: 1,
    lastAttemptAt: 3000,
  });
  await expect(messageOutboxDAO.enqueue(packet(''))).rejects.toThrow(
    'message outbox protocol requires fingerprint',
  );
});

describe('file cache', () => {
  const url = 'https://files.test/1';
  const file = { url, file_type: FileCacheType.IMAGE };
  const state = async () => (await fileCacheDAO.getByUrl(url))?.download_status;

  test('a download that the end of the process cut off can be tried again', async () => {
    await fileCacheDAO.insert(file);
    await fileCacheDAO.updateDownloadStatus(url, DownloadStatus.DOWNLOADING);
    await fileCacheDAO.failInterruptedDownloads();
    expect(await state()).toBe(DownloadStatus.FAILED);
    expect(await fileCacheDAO.getPendingDownloads()).toHaveLength(1);
  });

  test('only files that are here count and can be evicted; an evicted one leaves its record', async () => {
    expect(await fileCacheDAO.getTotalCacheSize()).toBe(0);
    const first = await fileCacheDAO.insert(file);
    await fileCacheDAO.updateLocalPath(url, 'images/1', 100);
    expect(await fileCacheDAO.getTotalCacheSize()).toBe(100);

    const used = (await fileCacheDAO.getByUrl(url))?.last_accessed ?? 0;
    expect(await fileCacheDAO.getOldFiles(used, 10)).toEqual([]);
    expect(await fileCacheDAO.getOldFiles(used + 1, 10)).toHaveLength(1);

    await fileCacheDAO.markCacheExpired(url);
    expect(await fileCacheDAO.getByUrl(url)).toMatchObject({
      local_path: null,
      download_status: DownloadStatus.CACHE_EXPIRED,
    });
    expect(await fileCacheDAO.insert(file)).not.toBe(first);
    expect(await state()).toBe(DownloadStatus.PENDING);
  });
});

test('the cached profile is that of whoever was written last, and is replaced whole', async () => {
  jest.spyOn(Date, 'now').mockReturnValueOnce(1).mockReturnValueOnce(2).mockReturnValueOnce(3);
  await userDAO.insertOrUpdate({ id: '1', nickname: 'Ann', phone: '123' });
  await userDAO.insertOrUpdate({ id: '2', nickname: '' });
  expect(await userDAO.getCurrentUser()).toMatchObject({ id: '2', nickname: null, status: 1 });
  await userDAO.insertOrUpdate({ id: '1', nickname: 'Ann' });
  expect(await userDAO.getCurrentUser()).toMatchObject({ id: '1', nickname: 'Ann', phone: null });
  jest.restoreAllMocks();
});
