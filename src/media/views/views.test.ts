import { formatFileSize } from '../../core/formatFileSize';
import { DownloadStatus } from '../../storage/fileCache/fileCacheDAO';
import { resolveIcon } from './fileKinds';
import { calculateImageThumbnailLayout } from './thumbnailLayout';
import { shouldAutoDownload, type TransferFacts, transferStateOf } from './transferState';

test.each([
  [1920, 1080, '180×101 contain'],
  [1800, 1000, '180×100 contain'],
  [1801, 1000, '180×100 cover'],
  [1000, 2400, '100×240 contain'],
  [999, 2400, '100×240 cover'],
  [50, 50, '180×180 contain'],
  [undefined, 50, '180×180 cover'],
  [Number.POSITIVE_INFINITY, 50, '180×180 cover'],
])('the box of %d × %d pixels is %s', (pixelsWide, pixelsHigh, box) => {
  const { width, height, resizeMode } = calculateImageThumbnailLayout(pixelsWide, pixelsHigh);
  expect(`${width}×${height} ${resizeMode}`).toBe(box);
});

test('sizes are written for people', () => {
  const sizes = [1023, 1023.6, 1280, 1048575, 1048576, 2 ** 41];
  expect(sizes.map(formatFileSize).join()).toBe('1023 B,1 KB,1.3 KB,1024 KB,1 MB,2048 GB');
});

test('the type chooses the icon before the name does', () => {
  expect([
    resolveIcon('text/csv', 'a.xls'),
    resolveIcon('application/octet-stream', 'A.DOCX'),
    resolveIcon(undefined, 'pdf'),
    resolveIcon('', 'a.b'),
  ]).toEqual(['code', 'word', 'pdf', 'unknown']);
});

const NEW_FILE: TransferFacts = {
  isUploading: false,
  isLocal: false,
  isExpired: false,
  cacheResolved: true,
  downloadStatus: null,
  isWaiting: false,
};
const SETTINGS = { autoDownloadMedia: true, autoDownloadMaxSizeMB: 20 };

test.each<[Partial<TransferFacts>, string, boolean]>([
  [{}, 'remote', true],
  [{ cacheResolved: false }, 'remote', false],
  [{ downloadStatus: DownloadStatus.PENDING }, 'remote', false],
  [{ downloadStatus: DownloadStatus.PENDING, isWaiting: true }, 'waiting', false],
  [{ downloadStatus: DownloadStatus.FAILED }, 'failed', false],
  [{ downloadStatus: DownloadStatus.CACHE_EXPIRED }, 'evicted', true],
  [{ isExpired: true, downloadStatus: DownloadStatus.CACHE_EXPIRED }, 'expired', false],
  [{ isExpired: true, cacheResolved: false }, 'remote', false],
  [{ isExpired: true, downloadStatus: DownloadStatus.COMPLETED }, 'here', false],
  [{ isLocal: true }, 'here', false],
])('a file with %j is %s; it downloads by itself: %s', (change, state, isDue) => {
  const facts = { ...NEW_FILE, ...change };
  expect([transferStateOf(facts), shouldAutoDownload(facts, 1, SETTINGS)]).toEqual([state, isDue]);
});

test('the settings limit what downloads by itself', () => {
  const sizes = [20971520, 20971521, undefined];
  expect(sizes.map(size => shouldAutoDownload(NEW_FILE, size, SETTINGS))).toEqual([
    true,
    false,
    true,
  ]);
  expect(shouldAutoDownload(NEW_FILE, 1, { ...SETTINGS, autoDownloadMedia: false })).toBe(false);
});
