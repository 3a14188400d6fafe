import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { beforeUpdate } from '../../../test/doubles/iPhoneFolder';
import '../../../test/doubles/transfers';
import { syncEmitter } from '../../core/events';
import { files } from '../../platform/storage/files';
import { toPlainPath } from '../../platform/storage/paths';
import { DownloadStatus, FileCacheType, fileCacheDAO, sqliteService } from '..';
import {
  getExtensionFromUrl,
  hashedPathOf,
  hashUrl,
  namedPathsOf,
  STAGING_DIRECTORY,
} from './cacheTree';
import { cleanUp, removeLeftovers } from './cleanUp';
import { DownloadQueue } from './downloadQueue';
import { FileCacheManager } from './fileCacheManager';
import { forgetShown, useShownUri } from './shownFiles';
import { useCachedPicture } from './useCachedPicture';

jest.mock('../../platform/storage/files.types', () => ({ LONGEST_SILENCE: 1000 }));

const { IMAGE, FILE, VIDEO, AVATAR } = FileCacheType;
let asked: string[] = [];
let trouble: 'gone' | 'half' | 'empty' | 'silent' | 'a web page' | undefined;
let origin = '';
let cache: FileCacheManager;

const server = createServer(({ url = '' }, reply) => {
  asked.push(url);
  if (trouble === 'gone') reply.writeHead(404).end('not found');
  else if (trouble === 'empty') reply.end();
  else if (trouble === 'silent') reply.writeHead(200).flushHeaders();
  else if (trouble === 'a web page')
    reply.end('\n<!DOCTYPE html><title>Sign in to the Wi-Fi</title>');
  else if (trouble === 'half')
    reply.writeHead(200, { 'Content-Length': 99 }).write(url, () => reply.destroy());
  else reply.end(url);
});

beforeAll(async () => {
  await once(server.listen(0, '127.0.0.1'), 'listening');
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  for (const level of ['error', 'warn', 'debug'] as const)
    jest.spyOn(console, level).mockReturnValue();
});
beforeEach(() => {
  [asked, trouble, cache] = [[], undefined, new FileCacheManager()];
});
afterAll(async () => {
  server.close().closeAllConnections();
  await sqliteService.deleteDatabase();
});

const statusOf = async (url: string) => (await fileCacheDAO.getByUrl(url))?.download_status;

test('files are named by their address, or by a harmless form of their own name', () => {
  expect(hashUrl('abc')).toBe('1ac18c8d7a91f9f9');
  const addresses = ['http://a.cn/b.JPG?c=d.png', 'http://a.cn/b.c/d', 'http://a.cn'];
  expect(addresses.map(getExtensionFromUrl)).toEqual(['.jpg', '', '']);
  const cover = 'http://a.cn/b.mp4?x-oss-process=video/snapshot,t_1000,f_jpg';
  expect(hashedPathOf(cover, IMAGE)).toMatch(/\/images\/\w{16}\.jpg$/);

  const names = [
    'a/b:c.txt',
    '...',
    '.bashrc',
    ' ../../x',
    '#1 100%.c',
    '[a]|^.c',
    `${'长'.repeat(300)}.pdf`,
  ];
  const stored = names.map(name => {
    const [path = ''] = namedPathsOf(name, FILE, new Date(2026, 0, 5));
    return path.split('/files/2026-01/')[1];
  });
  expect(stored).toEqual([
    ...['a_b_c.txt', 'file', 'file.bashrc', '_.._x', '_1 100_.c', '_a___.c'],
    `${'长'.repeat(56)}.pdf`,
  ]);
});

test('a video that came without a name keeps its type, or no iPhone plays it', async () => {
  expect(await cache.downloadFile(`${origin}/clip.mp4`, VIDEO, '未知文件')).toMatch(/文件\.mp4$/);
});

test('one address is fetched once; files of one name that end together stay apart', async () => {
  const wanted = ['/one', '/one', '/two', '/three'];
  const paths = await Promise.all(
    wanted.map(path => cache.downloadFile(origin + path, FILE, 'report.pdf')),
  );
  expect(await Promise.all(paths.map(files.readText))).toEqual(wanted);
  expect(await cache.downloadFile(`${origin}/one`, FILE)).toBe(paths[0]);
  expect(asked.sort()).toEqual(['/one', '/three', '/two']);
});

test('three run at once, and an avatar overtakes what waits', async () => {
  const queue = new DownloadQueue();
  const started: number[] = [];
  const gate = Promise.withResolvers<void>();
  const runs = [FILE, FILE, FILE, FILE, VIDEO, AVATAR, VIDEO].map((kind, at) =>
    queue.run(kind, async () => {
      started.push(at);
      await gate.promise;
    }),
  );
  await waitFor(() => expect(started).toEqual([0, 1, 2]));
  gate.resolve();
  await Promise.all(runs);
  expect(started).toEqual([0, 1, 2, 5, 4, 6, 3]);
});

test.each(['gone', 'half', 'empty', 'silent', 'a web page'] as const)(
  'nothing is kept of a reply that is %s',
  async kind => {
    const url = `${origin}/${kind}.mp4`;
    await files.remove(await cache.downloadFile(url, VIDEO));
    trouble = kind;
    await expect(cache.downloadFile(url, VIDEO)).rejects.toThrow();
    expect(await statusOf(url)).toBe(DownloadStatus.FAILED);
    expect(await cache.getLocalPath(url, VIDEO, false)).toBeNull();
    expect(await files.list(STAGING_DIRECTORY)).toEqual([]);
  },
);

test('a download whose failure finds no room in the database can be asked for again', async () => {
  const url = `${origin}/full.mp4`;
  const { updateDownloadStatus } = fileCacheDAO;
  const write = jest
    .spyOn(fileCacheDAO, 'updateDownloadStatus')
    .mockImplementation((of, status) =>
      status === DownloadStatus.FAILED
        ? Promise.reject(new Error('database or disk is full'))
        : updateDownloadStatus(of, status),
    );
  trouble = 'gone';
  await expect(cache.downloadFile(url, VIDEO)).rejects.toThrow();
  write.mockRestore();
  trouble = undefined;
  expect(await files.readText(await cache.downloadFile(url, VIDEO))).toBe('/full.mp4');
});

test('a copy that vanished is told as expired, and fetched again on demand', async () => {
  const url = `${origin}/vanishing.mp4`;
  await files.remove(await cache.downloadFile(url, VIDEO));
  const heard: unknown[] = [];
  cache.subscribe(url, row => heard.push(row?.download_status));
  expect(await cache.getLocalPath(url, VIDEO)).toBeNull();
  const { COMPLETED, CACHE_EXPIRED, PENDING, DOWNLOADING } = DownloadStatus;
  await waitFor(() =>
    expect(heard).toEqual([COMPLETED, CACHE_EXPIRED, PENDING, DOWNLOADING, COMPLETED]),
  );
});

test('a face that shows beside each message is looked up and noted once', async () => {
  const url = `${origin}/face.png`;
  await cache.downloadFile(url, AVATAR);
  await sqliteService.executeSql('UPDATE file_cache SET last_accessed = 1 WHERE url = ?', [url]);
  const [look, note] = (['getByUrl', 'updateLastAccessed'] as const).map(name =>
    jest.spyOn(fileCacheDAO, name),
  );
  await Promise.all(Array.from({ length: 5 }, () => cache.getLocalPath(url, AVATAR)));
  expect(look).toHaveBeenCalledTimes(1);
  expect(note).toHaveBeenCalledTimes(1);
});

test('an update of the app moves its files, and the cache finds them', async () => {
  const url = `${origin}/kept.mp4`;
  const path = await cache.downloadFile(url, IMAGE);
  await fileCacheDAO.updateLocalPath(url, beforeUpdate(path), 1);
  expect(await cache.getLocalPath(url, IMAGE, false)).toBe(path);

  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 31 * 86_400_000);
  await cleanUp(() => {});
  clock.mockRestore();
  expect(await files.exists(path)).toBe(false);
});

test('a download of the last run is not waited for, that of another writer is', async () => {
  const [dead, alive] = [`${origin}/dead`, `${origin}/alive`];
  const downloading = { file_type: FILE, download_status: DownloadStatus.DOWNLOADING };
  await fileCacheDAO.insert({ url: dead, ...downloading });
  await cache.downloadFile(dead, FILE);

  await fileCacheDAO.insert({ url: alive, ...downloading });
  const waiting = cache.downloadFile(alive, FILE);
  setTimeout(() => fileCacheDAO.updateLocalPath(alive, '/received', 1), 50);
  expect([await waiting, asked]).toEqual(['/received', ['/dead']]);
});

test('the clean-up frees the least recently used, but deletes only what the app owns', async () => {
  const own = toPlainPath(files.cacheDirectory);
  const remove = jest.spyOn(files, 'remove').mockResolvedValue();
  const rows = [
    ['/gallery/original.mp4', 0, 31],
    [`${own}/../../original.mp4`, 0, 31],
    [`${own}/idle`, 0, 31],
    [`${own}/oldest`, 60, 3],
    [`${own}/older`, 60, 2],
    [`${own}/recent`, 390, 1],
  ] as const;
  for (const [path, mebibytes, days] of rows) {
    await fileCacheDAO.insert({
      url: path,
      local_path: path,
      file_type: VIDEO,
      file_size: mebibytes * 2 ** 20,
      download_status: DownloadStatus.COMPLETED,
      last_accessed: Date.now() - days * 86_400_000,
    });
  }
  const evicted: string[] = [];
  await cleanUp(url => evicted.push(url));
  const paths = rows.map(([path]) => path);
  expect(evicted.sort()).toEqual(paths.slice(0, 5).sort());
  expect(remove.mock.calls.flat()).toEqual(paths.slice(2, 5));
  remove.mockRestore();
});

test('of what lay unused for a month, only pictures go: the server has no files as old as that', async () => {
  for (const [url, file_type] of Object.entries({ picture: IMAGE, contract: FILE })) {
    const local_path = `${files.cacheDirectory}/${url}`;
    const download_status = DownloadStatus.COMPLETED;
    await fileCacheDAO.insert({ url, local_path, file_type, download_status, last_accessed: 1 });
  }
  const evicted: string[] = [];
  await cleanUp(url => evicted.push(url));
  expect(evicted).toEqual(['picture']);
});

test('a video that alone fills the cache can be watched before it is evicted', async () => {
  const url = `${origin}/film.mp4`;
  const path = await cache.downloadFile(url, VIDEO);
  await fileCacheDAO.updateLocalPath(url, path, 2 ** 30);
  await cleanUp(() => {});
  expect(await files.exists(path)).toBe(true);

  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 86_400_000);
  await cleanUp(() => {});
  clock.mockRestore();
  expect(await files.exists(path)).toBe(false);
});

test('a file that is replaced while it shows is let go with its last view', async () => {
  const release = jest.fn();
  const show = jest.spyOn(files, 'show').mockResolvedValue({ uri: 'blob:old', release });
  const view = () => renderHook(() => useShownUri('/picture'));
  const [one, other] = [await view(), await view()];
  expect(one.result.current).toBe('blob:old');
  forgetShown('/picture');
  await one.unmount();
  expect(release).not.toHaveBeenCalled();
  await other.unmount();
  await waitFor(() => expect(release).toHaveBeenCalledTimes(1));
  show.mockRestore();
});

test('what was made for one use is gone after a day', async () => {
  const shown = `${files.temporaryDirectory}/old.pdf`;
  const fresh = `${files.temporaryDirectory}/new.pdf`;
  const stat = jest.spyOn(files, 'stat').mockImplementation(async path => ({
    size: 1,
    isDirectory: false,
    modifiedAt: path === shown ? Date.now() - 2 * 86_400_000 : Date.now(),
  }));
  for (const path of [shown, fresh]) await files.writeText(path, 'another app has shown it');
  // One that is still open can't be removed, and keeps no other.
  const held = `${STAGING_DIRECTORY}/old.part`;
  await files.writeText(held, 'half');
  stat.mockResolvedValueOnce({ size: 1, isDirectory: false, modifiedAt: 0 });
  jest.spyOn(files, 'remove').mockRejectedValueOnce(new Error('busy'));
  await removeLeftovers();
  stat.mockRestore();
  expect([await files.exists(shown), await files.exists(fresh)]).toEqual([false, true]);
});

test('a picture that could not be had without a network comes by itself', async () => {
  const url = `${origin}/late.png`;
  trouble = 'half';
  const { result } = await renderHook(() => useCachedPicture(url));
  await waitFor(() => expect(result.current.uri).toBe(url));
  await act(async () => result.current.onError());
  await waitFor(async () => expect(await statusOf(url)).toBe(DownloadStatus.FAILED));
  expect(result.current.hasFailed).toBe(true);

  trouble = 'silent';
  await waitFor(() => {
    syncEmitter.emit('backOnline');
    expect(result.current.isFetching).toBe(true);
  });
  trouble = undefined;
  server.closeAllConnections();
  await waitFor(() => {
    syncEmitter.emit('backOnline');
    expect(result.current.uri).toMatch(/^file:.*png$/);
  });
});
