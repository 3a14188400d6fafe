import type { Picked } from '../../platform/media/pickers.types';
import { pictures } from '../../platform/media/pictures';
import { files } from '../../platform/storage/files';
import { pickMedia } from './pick';

let mockPicked: Picked[] = [];
jest.mock('../../platform/media/pickers', () => ({
  pickers: { fromAlbum: async () => mockPicked },
}));
jest.mock('../../platform/media/pictures', () => ({ pictures: { sizeOf: jest.fn() } }));
jest.mock('../../core/device/permissions', () => ({ requirePermission: async () => true }));

const folder = files.cacheDirectory;

test('a photo that browsers can’t show becomes a JPEG, where this phone can read it itself', async () => {
  mockPicked = ['readable', 'unreadable'].map(name => ({
    path: `${folder}/${name}.jpeg`,
    name: `${name}.HEIC`,
    mimeType: 'image/heic',
    size: 4,
    // Android turns these once too often.
    width: 3,
    height: 4,
  }));
  for (const { path } of mockPicked) await files.writeText(path, 'heic');
  jest.mocked(pictures.sizeOf).mockImplementation(async path => {
    if (path.includes('unreadable')) throw new Error('not decoded');
    return { width: 4, height: 3 };
  });
  pictures.resize = async (_, { width, height }) => {
    await files.writeText(`${folder}/new`, 'a jpeg');
    return { path: `${folder}/new`, width, height };
  };

  const [readable, unreadable] = await pickMedia({ limit: 9 });
  expect(readable).toMatchObject({
    fileName: 'readable.jpg',
    fileSize: 6,
    mimeType: 'image/jpeg',
    width: 4,
    height: 3,
  });
  expect(await files.readText(readable?.uri ?? '')).toBe('a jpeg');
  expect(unreadable).toMatchObject({ fileName: 'unreadable.HEIC', mimeType: 'image/heic' });
  expect(await files.exists(`${folder}/readable.jpeg`)).toBe(false);
});
